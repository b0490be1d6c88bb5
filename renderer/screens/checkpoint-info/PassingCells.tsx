import { isFinishStatus } from '../../domain/results/resultRows';
import type { CheckpointScreenRow } from '../../domain/results/screenViews';
import { CFG } from '../../domain/rules/domainConstants';
import { CHECKPOINT_TYPE_ICONS } from '../../grids/columns/checkpointTypeIcons';
import { PersonName } from '../parts/PersonName';
import { CategoryChip } from '../parts/ResultCard';
import './checkpointInfo.css';

const FinishIcon = CHECKPOINT_TYPE_ICONS.FINISH!;

/**
 * Returns the widths of the grid columns. The longest bib and the longest time always fit. If a screen is too narrow for
 * the first letters of the names, it cuts off the last column instead.
 */
export function passingColumns(rows: readonly CheckpointScreenRow[], lastColumns: string): string {
  const bibWidth = Math.max(3, ...rows.map(({ bib }) => bib?.length ?? 0)) + 1;
  const timeWidth = Math.max(7, ...rows.map(({ time }) => time?.length ?? 0));
  return `max(12%, ${bibWidth}ch) minmax(5ch, 1fr) ${timeWidth}ch ${lastColumns}`;
}

export function PassingHeadings({ isTimeTrial }: { isTimeTrial: boolean }) {
  return (
    <>
      <span>Bib</span>
      <span>Name</span>
      <span className="is-right">Time</span>
      {isTimeTrial && <span className="is-right">Lap</span>}
      <span className="is-right">Clock</span>
    </>
  );
}

interface PassingCellsProps {
  row: CheckpointScreenRow;
  isTimeTrial: boolean;
  isLowRes?: boolean;
}

export function PassingCells({ row, isTimeTrial, isLowRes }: PassingCellsProps) {
  const hasFinished = isFinishStatus(row.status) && (isTimeTrial || row.lapId === CFG.LAP_FINISH);
  return (
    <>
      <span className="passing-bib one-line">{row.bib}</span>
      <span className="passing-name">
        {hasFinished && <FinishIcon titleAccess="Finish" />}
        <PersonName person={row} keepsSize={isLowRes} />
        <CategoryChip category={row.category} />
      </span>
      <span className="passing-time is-right">{row.time}</span>
      {isTimeTrial && <span className="is-right">{row.lap}</span>}
      <span className="passing-clock is-right">{row.clock}</span>
    </>
  );
}
