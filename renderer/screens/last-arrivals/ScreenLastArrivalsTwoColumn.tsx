import type { LastArrivalsView, ScreenArrival } from '../../domain/results/screenViews';
import { Display, DisplayHeader, EmptyPanel, LiveClock } from '../parts/Display';
import { CategoryChip, ResultCard } from '../parts/ResultCard';
import { useColumnCount } from '../parts/useColumnCount';
import type { ScreenEntryProps } from '../screenEntry';
import './lastArrivals.css';
import { useLastArrivals } from './useLastArrivals';

/** Shows the latest finishers of one race at a time, below the pinned winner. */
export function ScreenLastArrivalsTwoColumn(entry: ScreenEntryProps<LastArrivalsView>) {
  const { race, raceLabel, segmentLabel, missingRaceOrderSegment, winner, rows, rowLimit } =
    useLastArrivals(entry);
  const columnCount = useColumnCount();
  const placeDigits = Math.max(2, ...rows.map(({ place }) => String(place ?? '').length));
  return (
    <Display entry={entry} name="last-arrivals">
      <DisplayHeader title={raceLabel} subtitle={segmentLabel}>
        <LiveClock race={race} pauseOrder="BY_START" />
      </DisplayHeader>
      {missingRaceOrderSegment && (
        <p className="arrivals-warning panel" role="alert">
          Missing race order segment for this race. Assign a race order segment to show last arrivals.
        </p>
      )}
      {winner && (
        <ol className="arrivals-winner" aria-label="Winner">
          <ArrivalCard arrival={winner} className="is-gold" />
        </ol>
      )}
      {!winner && rows.length === 0 ? (
        <EmptyPanel>No arrivals yet</EmptyPanel>
      ) : (
        <div
          className="fitted-rows fitted-cards"
          style={{
            '--lines': Math.ceil(rowLimit / columnCount),
            '--column-count': columnCount,
            '--place-width': `${placeDigits * 0.9 + 1}em`,
          }}
        >
          <ol className="arrivals" aria-label="Last arrivals">
            {rows.map((arrival, index) => (
              <ArrivalCard
                key={arrival.id ?? index}
                arrival={arrival}
                className={index === 0 ? 'is-new' : ''}
              />
            ))}
          </ol>
        </div>
      )}
    </Display>
  );
}

function ArrivalCard({ arrival, ...card }: { arrival: ScreenArrival; className: string }) {
  return <ResultCard result={arrival} beforeTime={<CategoryChip category={arrival.category} />} {...card} />;
}
