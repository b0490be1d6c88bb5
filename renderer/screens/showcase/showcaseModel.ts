import type { EventScreen } from '../../domain/generated/records';
import type { RaceClockFields, ShowcaseView } from '../../domain/results/screenViews';
import {
  clockFields,
  clockText,
  durationLimitOf,
  normalizeRacePauses,
  parseClockTimestamp,
  racedTime,
} from '../../domain/rules/raceClock';
import { newestFirst } from '../parts/activityRotation';
import { viewRaceLabel } from '../parts/screenRaceClock';
import { listOf, tokensOf } from '../screenEntry';

export type ShowcaseRace = ReturnType<typeof arrangeShowcase>['races'][number];
export type ShowcaseRow = ReturnType<typeof arrangeShowcase>['arrivals'][number];

export function arrangeShowcase(screen: EventScreen, view: ShowcaseView | null | undefined) {
  const viewRaces = listOf(view?.races);
  const arrivals = listOf(view?.arrivals).map((each) => ({
    ...each,
    raceToken: each.raceToken || each.race_token,
  }));
  const [tokens = []] = [
    screen.race_tokens,
    viewRaces.map(({ race_token }) => race_token),
    arrivals.map(({ raceToken }) => raceToken),
  ]
    .map((list) => [...new Set(tokensOf(list))].filter((token) => token !== 'all'))
    .filter((list) => list.length > 0);

  const races = tokens.map((token) => {
    const clock = viewRaces.find(({ race_token }) => race_token === token);
    const { male, female } = view?.podiums?.[token] ?? {};
    return { token, label: viewRaceLabel(token, clock), clock, male: listOf(male), female: listOf(female) };
  });
  const rows = arrivals.flatMap((arrival, index) => {
    const race = races.find(({ token }) => token === arrival.raceToken);
    if (!race) return [];
    return {
      ...arrival,
      id: arrival.id || `${race.token}-${index}`,
      raceLabel: arrival.raceLabel || arrival.race_label || race.label,
      timestamp: arrival.timestamp ?? 0,
    };
  });
  return { races, arrivals: newestFirst(rows) };
}

/**
 * Unlike the clocks of the other screens, this clock subtracts pauses in races without a time limit, and shows no
 * overtime.
 */
export function showcaseClockText(race: RaceClockFields | undefined, now: number): string {
  if (!race?.process_passings) return 'CLOSED';
  const start = parseClockTimestamp(race.start_timestamp)?.getTime();
  if (start === undefined) return '--:--:--';

  const text = (millis: number, timerPrefix = '') => clockText({ timerPrefix, timer: clockFields(millis) });
  if (start > now) return text(start - now);
  const limit = durationLimitOf(race);
  if (limit !== null) return text(limit - (now - start), '-');
  const { raced, isPaused } = racedTime(start, now, normalizeRacePauses(race.pauses));
  return text(raced, isPaused ? '⏸' : '');
}
