import type { CheckpointInfoView } from '../../domain/results/screenViews';
import { Display, DisplayHeader, EmptyPanel, LiveClock } from '../parts/Display';
import { useColumnCount } from '../parts/useColumnCount';
import type { ScreenEntryProps } from '../screenEntry';
import { PassingCells, passingColumns, PassingHeadings } from './PassingCells';
import { useCheckpointInfo } from './useCheckpointInfo';

/** Switches to the checkpoint where participants are arriving. */
export function ScreenCheckpointInfo(entry: ScreenEntryProps<CheckpointInfoView>) {
  const { race, raceLabel, checkpointLabel, isTimeTrial, rows, rowLimit, swipes } = useCheckpointInfo(entry);
  const half = Math.ceil(rows.length / 2);
  const columnCount = useColumnCount();
  const columns = columnCount === 2 ? [rows.slice(0, half), rows.slice(half)] : [rows];
  const layout = {
    '--columns': passingColumns(rows, isTimeTrial ? '4ch 8ch' : '8ch'),
    '--lines': Math.ceil(rowLimit / columnCount) + 1,
    '--column-count': columnCount,
  };

  return (
    <Display entry={entry} name="checkpoint-info" {...swipes}>
      <DisplayHeader title={raceLabel} subtitle={checkpointLabel}>
        <LiveClock race={race} pauseOrder="AS_LISTED" />
      </DisplayHeader>
      {rows.length === 0 ? (
        <EmptyPanel>No passings yet</EmptyPanel>
      ) : (
        <div className="passings fitted-rows" style={layout}>
          {columns.map((column, columnIndex) => (
            <ol key={columnIndex} className="panel">
              <li className="passing is-head">
                <PassingHeadings isTimeTrial={isTimeTrial} />
              </li>
              {column.map((row, index) => (
                <li key={row.id ?? index} className="passing">
                  <PassingCells row={row} isTimeTrial={isTimeTrial} />
                </li>
              ))}
            </ol>
          ))}
        </div>
      )}
    </Display>
  );
}
