import type { ScreenRanking } from '../../domain/results/screenViews';
import { Laps } from '../parts/Laps';
import { PersonName } from '../parts/PersonName';
import { LowResAutoScrollList, LowResNewestList } from './LowResAutoScrollList';

interface LowResRankingTableProps {
  rows: readonly ScreenRanking[];
  /** Stays above the rows. */
  pinned?: ScreenRanking | null;
  className?: string;
  /** For a ranking, which is shown to its end; of arrivals the newest stay in sight. */
  onScrollTime?: (millis: number) => void;
}

/** Places with their times and gaps, and with the countries where anybody has one. */
export function LowResRankingTable({ rows, pinned, className = '', onScrollTime }: LowResRankingTableProps) {
  const hasNat = [pinned, ...rows].some((row) => row?.country?.trim());
  const hasLaps = [pinned, ...rows].some((row) => row?.laps);
  const gridTemplateColumns = hasNat
    ? `11% 14% minmax(0, 1fr) ${hasLaps ? 26 : 18}% 14% 12%`
    : `12% 16% minmax(0, 1fr) ${hasLaps ? 26 : 20}% 16%`;
  const isShort = rows.length <= 5;
  const lines = rows.map((row, index) => <RankingRow key={row.id ?? index} row={row} hasNat={hasNat} />);
  return (
    <div className={`low-res-table ${className}`} style={{ '--columns': gridTemplateColumns }}>
      <div className="low-res-row is-head">
        {['Pos', 'Bib', 'Name', 'Time', 'Gap'].map((heading) => (
          <span key={heading}>{heading}</span>
        ))}
        {hasNat && <span className="is-right">Nat</span>}
      </div>
      {pinned && <RankingRow row={pinned} hasNat={hasNat} isPinned />}
      {onScrollTime ? (
        <LowResAutoScrollList isShort={isShort} onScrollTime={onScrollTime}>
          {lines}
        </LowResAutoScrollList>
      ) : (
        <LowResNewestList isShort={isShort}>{lines}</LowResNewestList>
      )}
    </div>
  );
}

function RankingRow({ row, hasNat, isPinned }: { row: ScreenRanking; hasNat: boolean; isPinned?: boolean }) {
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
      {hasNat && <span className="is-right one-line">{row.country}</span>}
    </div>
  );
}
