import type { ScreenRanking } from '../../domain/results/screenViews';
import { PersonName } from '../parts/PersonName';
import { LowResAutoScrollList, LowResNewestList } from './LowResAutoScrollList';

interface LowResRankingTableProps {
  rows: readonly ScreenRanking[];
  pinned?: ScreenRanking | null;
  className?: string;
  /** If missing, the table does not scroll, so that the newest arrivals stay visible. */
  onScrollMeta?: (millis: number) => void;
}

/**
 * The country column is hidden if no row has a country. If a wall is too narrow for the first letters of the names, it
 * cuts off the last column instead.
 */
export function LowResRankingTable({ rows, pinned, className = '', onScrollMeta }: LowResRankingTableProps) {
  const shown = pinned ? [pinned, ...rows] : rows;
  const showNatColumn = shown.some((row) => row.country?.trim());
  const place = widthOf(shown.map((row) => row.place?.toString()));
  const bib = widthOf(shown.map((row) => row.bib));
  const time = widthOf(shown.map(timeOf));
  const gap = widthOf(shown.map((row) => row.gap));
  const columnWidths = showNatColumn
    ? `max(11%, ${place}) max(14%, ${bib}) minmax(5ch, 1fr) max(18%, ${time}) max(14%, ${gap}) 12%`
    : `max(12%, ${place}) max(16%, ${bib}) minmax(5ch, 1fr) max(20%, ${time}) max(16%, ${gap})`;
  const lines = rows.map((row, index) => (
    <RankingRow key={row.id ?? index} row={row} showNatColumn={showNatColumn} />
  ));
  return (
    <div
      className={`low-res-table ${className} ${rows.length <= 5 ? 'is-short' : ''}`}
      style={{ '--columns': columnWidths }}
    >
      <div className="low-res-row is-head">
        {['Pos', 'Bib', 'Name', 'Time', 'Gap'].map((heading) => (
          <span key={heading}>{heading}</span>
        ))}
        {showNatColumn && <span className="is-right">Nat</span>}
      </div>
      {pinned && <RankingRow row={pinned} showNatColumn={showNatColumn} isPinned />}
      {onScrollMeta ? (
        <LowResAutoScrollList onScrollMeta={onScrollMeta}>{lines}</LowResAutoScrollList>
      ) : (
        <LowResNewestList>{lines}</LowResNewestList>
      )}
    </div>
  );
}

/** Shortens "147 laps" to "147 L", as in the gap. */
const timeOf = ({ laps, time }: ScreenRanking) =>
  [laps?.replace(/ laps?$/, ' L'), time].filter(Boolean).join(' ');

/** Returns the width of the longest text and a space. All characters of the font have the same width. */
const widthOf = (texts: readonly (string | null | undefined)[]) =>
  `${Math.max(0, ...texts.map((text) => text?.length ?? 0)) + 1}ch`;

function RankingRow({
  row,
  showNatColumn,
  isPinned,
}: {
  row: ScreenRanking;
  showNatColumn: boolean;
  isPinned?: boolean;
}) {
  const place = Number(row.place);
  const look = isPinned ? 'is-top is-pinned' : place > 0 && place <= 3 ? 'is-top' : '';
  return (
    <div role={isPinned ? undefined : 'listitem'} className={`low-res-row ${look}`}>
      <span>{place > 0 ? place : '-'}</span>
      <span className="one-line">{row.bib}</span>
      <PersonName person={row} isOpaque keepsSize />
      <span>{timeOf(row)}</span>
      <span>{row.gap}</span>
      {showNatColumn && <span className="is-right one-line">{row.country}</span>}
    </div>
  );
}
