import type { ScreenRanking } from '../../domain/results/screenViews';
import { Laps } from '../parts/Laps';
import { PersonName } from '../parts/PersonName';
import { LowResAutoScrollList, LowResNewestList } from './LowResAutoScrollList';

interface LowResRankingTableProps {
  rows: readonly ScreenRanking[];
  pinned?: ScreenRanking | null;
  className?: string;
  /** If missing, the table does not scroll, so that the newest arrivals stay visible. */
  onScrollMeta?: (millis: number) => void;
}

/** The country column is hidden if no row has a country. */
export function LowResRankingTable({ rows, pinned, className = '', onScrollMeta }: LowResRankingTableProps) {
  const showNatColumn = [pinned, ...rows].some((row) => row?.country?.trim());
  const hasLaps = [pinned, ...rows].some((row) => row?.laps);
  const columnWidths = showNatColumn
    ? `11% 14% minmax(0, 1fr) ${hasLaps ? 26 : 18}% 14% 12%`
    : `12% 16% minmax(0, 1fr) ${hasLaps ? 26 : 20}% 16%`;
  const isShortList = rows.length <= 5;
  const lines = rows.map((row, index) => (
    <RankingRow key={row.id ?? index} row={row} showNatColumn={showNatColumn} />
  ));
  return (
    <div className={`low-res-table ${className}`} style={{ '--columns': columnWidths }}>
      <div className="low-res-row is-head">
        {['Pos', 'Bib', 'Name', 'Time', 'Gap'].map((heading) => (
          <span key={heading}>{heading}</span>
        ))}
        {showNatColumn && <span className="is-right">Nat</span>}
      </div>
      {pinned && <RankingRow row={pinned} showNatColumn={showNatColumn} isPinned />}
      {onScrollMeta ? (
        <LowResAutoScrollList isShortList={isShortList} onScrollMeta={onScrollMeta}>
          {lines}
        </LowResAutoScrollList>
      ) : (
        <LowResNewestList isShortList={isShortList}>{lines}</LowResNewestList>
      )}
    </div>
  );
}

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
      <span>
        <Laps of={row} />
        {row.time}
      </span>
      <span>{row.gap}</span>
      {showNatColumn && <span className="is-right one-line">{row.country}</span>}
    </div>
  );
}
