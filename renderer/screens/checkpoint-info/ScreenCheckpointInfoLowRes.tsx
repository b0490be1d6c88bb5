import type { CheckpointInfoView } from '../../domain/results/screenViews';
import { LowResNewestList } from '../low-res/LowResAutoScrollList';
import { LowResClock, LowResScreen } from '../low-res/LowResScreen';
import { EmptyPanel } from '../parts/Display';
import type { ScreenEntryProps } from '../screenEntry';
import { PassingCells, passingColumns, PassingHeadings } from './PassingCells';
import { useCheckpointInfo } from './useCheckpointInfo';

export function ScreenCheckpointInfoLowRes(entry: ScreenEntryProps<CheckpointInfoView>) {
  const { race, raceLabel, checkpointLabel, isTimeTrial, rows, swipes } = useCheckpointInfo(entry);
  return (
    <LowResScreen entry={entry} name="checkpoint-info-low" {...swipes}>
      <header className="low-res-header">
        <div className="one-line">
          <h1 className="one-line">{raceLabel}</h1>
          <h2 className="one-line">{checkpointLabel}</h2>
        </div>
        <LowResClock race={race} pauseOrder="AS_LISTED" />
      </header>
      {rows.length === 0 ? (
        <EmptyPanel>No passings yet</EmptyPanel>
      ) : (
        <div
          className={`low-res-table ${rows.length <= 6 ? 'is-short' : ''}`}
          style={{ '--columns': passingColumns(rows, isTimeTrial ? '5ch 10ch' : '10ch') }}
        >
          <div className="low-res-row is-head">
            <PassingHeadings isTimeTrial={isTimeTrial} />
          </div>
          <LowResNewestList>
            {rows.map((row, index) => (
              <div key={row.id ?? index} role="listitem" className="low-res-row">
                <PassingCells row={row} isTimeTrial={isTimeTrial} isLowRes />
              </div>
            ))}
          </LowResNewestList>
        </div>
      )}
    </LowResScreen>
  );
}
