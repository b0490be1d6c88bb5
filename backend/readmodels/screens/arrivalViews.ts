import { resultTimeOf } from '../../../renderer/domain/results/resultRows';
import type {
  LastArrivalsView,
  ScreenArrival,
  ShowcaseView,
} from '../../../renderer/domain/results/screenViews';
import type { RaceModel, ResultRow } from '../raceModel';
import { arrivalOf, isTimeTrialRow, lastArrivalsFirst } from '../resultsPage';
import { genderPodiumsOf } from './podiumsView';
import { completedLapsText, epochOf, gapText, personOf, timeText, viewRaceOf } from './viewParts';

/** A last-arrivals screen shows at most 16 rows. One more row is sent, because the screen may leave out the winner. */
const MAX_LAST_ARRIVALS = 17;
/** Enough rows to fill a display in portrait format. */
const MAX_SHOWCASE_ARRIVALS = 50;

export function lastArrivalsView(races: readonly RaceModel[]): LastArrivalsView {
  return {
    races: races.map((race) => {
      const segment = race.orderSegment;
      const winner = winnerOf(race);
      return {
        ...viewRaceOf(race),
        has_order_segment: segment !== undefined,
        segment_label: segment?.name,
        winner: winner ? arrivalLine(race, winner, winner) : null,
        arrivals: newestArrivalsOf(race).slice(0, MAX_LAST_ARRIVALS),
      };
    }),
  };
}

export function showcaseView(races: readonly RaceModel[]): ShowcaseView {
  const arrivals = races.flatMap((race) =>
    newestArrivalsOf(race).map((arrival) => ({ ...arrival, raceToken: race.token })),
  );
  return {
    races: races.map(viewRaceOf),
    arrivals: arrivals
      .sort((a, b) => (b.timestamp ?? 0) - (a.timestamp ?? 0))
      .slice(0, MAX_SHOWCASE_ARRIVALS),
    podiums: Object.fromEntries(races.map((race) => [race.token, genderPodiumsOf(race)])),
  };
}

function winnerOf({ results }: RaceModel): ResultRow | undefined {
  return results.find((row) => row.rankings.global_rank === 1);
}

function newestArrivalsOf(race: RaceModel): ScreenArrival[] {
  return race.cached('arrivals of screens', () => {
    const winner = winnerOf(race);
    const newest = lastArrivalsFirst(race).slice(0, MAX_SHOWCASE_ARRIVALS);
    return newest.map((row) => arrivalLine(race, row, winner));
  });
}

function arrivalLine(race: RaceModel, row: ResultRow, winner: ResultRow | undefined): ScreenArrival {
  const [time, bestTime] = [resultTimeOf(row), resultTimeOf(winner)];
  return {
    ...personOf(row),
    id: `${race.token}:${row.participant_token}`,
    participantToken: row.participant_token,
    place: row.rankings.global_rank,
    laps: isTimeTrialRow(row) ? completedLapsText(row.completed_laps_count) : undefined,
    time: timeText(race, time),
    gap: isTimeTrialRow(row)
      ? gapText(race, row.tt_gap_millis, row.tt_gap_laps)
      : gapText(race, time && bestTime && time - bestTime),
    timestamp: epochOf(arrivalOf(race, row)),
  };
}
