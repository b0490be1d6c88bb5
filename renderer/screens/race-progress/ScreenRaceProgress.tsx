import { alpha, useTheme } from '@mui/material/styles';
import { Display, DisplayHeader, EmptyPanel, LiveMarker } from '../parts/Display';
import { RaceClock } from '../parts/RaceClock';
import { ResultCard } from '../parts/ResultCard';
import { formatScreenRaceClock } from '../parts/screenRaceClock';
import { useColumnCount } from '../parts/useColumnCount';
import { useOverflow } from '../parts/useOverflow';
import type { ScreenEntryProps } from '../screenEntry';
import './raceProgress.css';
import { MAX_ROWS, type tallyStatuses } from './raceProgressModel';
import { useRaceProgressScreen } from './useRaceProgressScreen';

export function ScreenRaceProgress(entry: ScreenEntryProps) {
  const { distance, viewportRef, contentRef } = useOverflow();
  const { eventConfig, title, race, tally, isLoading, rows, highlightedId } = useRaceProgressScreen(
    entry,
    distance,
  );
  const columnCount = useColumnCount();
  const clockAt = (now: number) =>
    race?.process_passings ? formatScreenRaceClock(race, 'BY_START', now) : '--:--:--';

  return (
    <Display entry={{ ...entry, snapshotEvent: eventConfig }} name="race-progress" className="race-progress">
      <DisplayHeader title={title}>
        <span>
          · <RaceClock race={race} textAt={clockAt} />
        </span>
      </DisplayHeader>
      <StatusPanel tally={tally} isLoading={isLoading} />
      <div className="progress-heading">
        <h2 className="figures">Live ranking</h2>
        <span className="caption">{rows.length} participants</span>
      </div>
      {rows.length === 0 ? (
        <EmptyPanel>No progress data yet.</EmptyPanel>
      ) : (
        <div
          ref={viewportRef}
          className="progress-viewport fitted-rows fitted-cards"
          style={{ '--lines': MAX_ROWS / columnCount, '--column-count': columnCount }}
        >
          <ol ref={contentRef}>
            {rows.map((row) => (
              <ResultCard
                key={row.id}
                result={row}
                noPlace="—"
                className={row.id === highlightedId ? 'is-new' : ''}
                beforeTime={
                  <span className="progress-checkpoint caption one-line">{row.lastCheckpointLabel}</span>
                }
              >
                <PositionChange change={row.positionChange} />
              </ResultCard>
            ))}
          </ol>
        </div>
      )}
    </Display>
  );
}

const TILES = [
  { status: 'NOT_STARTED', label: 'Not started', border: 0.3 },
  { status: 'IN_RACE', label: 'In race', border: 0.4 },
  { status: 'FINISH', label: 'Finish', border: 0.4 },
] as const;

function StatusPanel({ tally, isLoading }: { tally: ReturnType<typeof tallyStatuses>; isLoading: boolean }) {
  const colors = useTheme().palette.participantStatusColors;
  const completion = isLoading && tally.eligible === 0 ? undefined : Math.min(100, tally.FINISH.percent);
  return (
    <section className="progress-status">
      <div className="progress-completion panel">
        <LiveMarker />
        <b className="figures">
          {tally.FINISH.count}/{tally.eligible}
        </b>
        <progress max={100} value={completion} />
      </div>
      {TILES.map(({ status, label, border }) => {
        const color = colors[status];
        return (
          <div
            key={status}
            className="panel"
            style={{ borderColor: alpha(color, border), background: alpha(color, 0.08) }}
          >
            <span className="caption">{label}</span>
            <b className="figures" style={{ color }}>
              {tally[status].count}
            </b>
            <span>{Math.round(tally[status].percent)}%</span>
          </div>
        );
      })}
    </section>
  );
}

function PositionChange({ change }: { change: number | null }) {
  const { success, error, text } = useTheme().palette;
  const [label, color] = !change
    ? [change === null ? '—' : '=', alpha(text.primary, change === null ? 0.4 : 0.6)]
    : [change > 0 ? `+${change}` : change, change > 0 ? success.main : error.main];
  return (
    <b className="progress-change" style={{ color }}>
      {label}
    </b>
  );
}
