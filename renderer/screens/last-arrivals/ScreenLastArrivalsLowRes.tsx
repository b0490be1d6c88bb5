import type { LastArrivalsView, ScreenArrival } from '../../domain/results/screenViews';
import { LowResRankingTable } from '../low-res/LowResRankingTable';
import { LowResBar, LowResClock, LowResScreen } from '../low-res/LowResScreen';
import type { ScreenEntryProps } from '../screenEntry';
import { useLastArrivals } from './useLastArrivals';

export function ScreenLastArrivalsLowRes(entry: ScreenEntryProps<LastArrivalsView>) {
  const { race, raceLabel, segmentLabel, missingRaceOrderSegment, winner, rows } = useLastArrivals(entry, {
    isLowRes: true,
  });
  return (
    <LowResScreen entry={entry} name="last-arrivals-low">
      <header className="low-res-header">
        <LowResClock race={race} pauseOrder="BY_START" />
      </header>
      <LowResBar left={raceLabel} right={segmentLabel || 'Last arrivals'} />
      {missingRaceOrderSegment && (
        <p className="low-res-note" role="alert">
          Missing race order segment for this race.
        </p>
      )}
      <LowResRankingTable pinned={winner && withShortCountry(winner)} rows={rows.map(withShortCountry)} />
    </LowResScreen>
  );
}

function withShortCountry(arrival: ScreenArrival): ScreenArrival {
  return { ...arrival, country: arrival.country?.trim().toUpperCase().slice(0, 3) };
}
