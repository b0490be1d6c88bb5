import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { byBib } from '../../renderer/domain/results/resultRows';
import { raisesFlagAutomatically } from '../../renderer/domain/rules/checkeredFlag';
import { createTimeTrialClock } from '../../renderer/domain/rules/raceTimeCalculation';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import type { WinnerWord } from '../storage/timingFacts';
import { isCounted } from './course';
import { flagShownAt, isSinceStart } from './lapsCourse';

export interface CheckeredFlag {
  checkered_by: string;
  checkered_at_ts: string;
  checkered_virtual_lap: number;
}

/** The operator's decision on the winner is kept when the flag is removed. */
export const NO_FLAG = {
  checkered_by: null,
  checkered_at_ts: null,
  checkered_virtual_lap: null,
  flag_found_without: null,
  flag_moved_from: null,
};

type Checkpoints = ReadonlyMap<string, StoredCheckpoint>;

export interface Rider {
  participant: StoredParticipant;
  passings: Iterable<StoredPassing>;
}

export const awaitsFlag = (race: StoredRace): boolean =>
  flagShownAt(race) === null && raisesFlagAutomatically(race);

export const isSameFlag = (race: StoredRace, flag: CheckeredFlag): boolean =>
  race.checkered_by === flag.checkered_by &&
  race.checkered_at_ts === flag.checkered_at_ts &&
  race.checkered_virtual_lap === flag.checkered_virtual_lap;

/** The operator's decision on the winner, unless it was made before the start. */
export const winnerDecision = (race: StoredRace): WinnerWord | null =>
  race.winner_word && isSinceStart(race, race.winner_word.at) ? race.winner_word : null;

/** If the operator has named a winner, the flag is not raised automatically. */
export function namedWinner(race: StoredRace): WinnerWord | null {
  const decision = winnerDecision(race);
  return decision?.says === 'HAS_NOT_WON' ? null : decision;
}

/** Returns undefined if neither participant appears in the flag or in the decision on the winner. */
export function withSwappedWinner(
  race: StoredRace,
  others: ReadonlyMap<string, string>,
): StoredRace | undefined {
  const { checkered_by, winner_word } = race;
  const otherOf = (token: string) => others.get(token) ?? token;
  const tokens = [checkered_by, winner_word?.participant_token, ...(winner_word?.former_tokens ?? [])];
  if (!tokens.some((token) => others.has(token ?? ''))) return undefined;
  return {
    ...race,
    checkered_by: checkered_by && otherOf(checkered_by),
    winner_word: winner_word && {
      ...winner_word,
      participant_token: otherOf(winner_word.participant_token),
      former_tokens: winner_word.former_tokens?.map(otherOf),
    },
  };
}

export const flagAt = ({ passing, lap }: Closing): CheckeredFlag => ({
  checkered_by: passing.participant_token as string,
  checkered_at_ts: passing.timestamp,
  checkered_virtual_lap: lap,
});

/** Penalties do not change the time limit. */
export function createTimeLimit(race: StoredRace, participant: StoredParticipant, checkpoints: Checkpoints) {
  const clock = createTimeTrialClock({ race, participant });
  const racedAt = ({ passing, at }: Closing) =>
    clock.activeAt(at, checkpoints.get(passing.checkpoint_token ?? '')) ?? 0;
  const limit = race.duration_limit_ms || Infinity;
  return { racedAt, isOver: (closing: Closing) => racedAt(closing) > limit, endsAt: clock.momentOf(limit) };
}

/** Returns the crossings with which a participant can end the race: at the target lap, or after the time limit. */
function finalClosings(race: StoredRace, rider: Rider, checkpoints: Checkpoints): Closing[] {
  if (race.target_laps) return closingsOf(rider).filter(({ lap }) => lap === race.target_laps);
  return closingsOf(rider).filter(createTimeLimit(race, rider.participant, checkpoints).isOver);
}

/** Crossings with the same time are sorted as in the results. */
function inOrderOfCrossing(a: Closing, b: Closing): number {
  return a.at - b.at || b.lap - a.lap || byBib(a.participant, b.participant);
}

/**
 * Determines the automatic flag again after earlier laps have changed. Returns null if nobody had won by the time of
 * the current flag. That flag is then removed, so that later laps count again and can raise a new one.
 */
export function flagFoundAgain(
  race: StoredRace,
  riders: Rider[],
  checkpoints: Checkpoints,
): CheckeredFlag | null {
  const flag = raisesFlagAutomatically(race)
    ? findCheckeredFlag(race, riders, checkpoints, () => riders)
    : null;
  return flag && flag.checkered_at_ts <= race.checkered_at_ts! ? flag : null;
}

/**
 * Returns the flag that one of these participants raises, or null. A participant raises the flag by closing the target
 * lap before anyone else. In a race with a time limit, they raise it by closing a lap after the limit that nobody has
 * closed yet.
 */
export function findCheckeredFlag(
  race: StoredRace,
  riders: Rider[],
  checkpoints: Checkpoints,
  everyone: () => Iterable<Rider>,
): CheckeredFlag | null {
  const finalOf = (rider: Rider) => finalClosings(race, rider, checkpoints);
  const closings = riders.flatMap(finalOf);
  const decision = winnerDecision(race);
  if (!decision || closings.length === 0) return firstNewLap(closings, everyone);

  const decidedAt = wallClockMillis(decision.at)!;
  const all = [...everyone()];
  const clearedWinner = all.filter(
    ({ participant }) => participant.participant_token === decision.participant_token,
  );
  const refused = new Set(
    clearedWinner.flatMap(finalOf).flatMap(({ passing, at }) => (at <= decidedAt ? passing : [])),
  );
  const isOpen = ({ passing }: Closing) => !refused.has(passing);
  const flag = firstNewLap(all.flatMap(finalOf).filter(isOpen), () => all, isOpen);
  // If another participant had already ended the race when the operator cleared the winner, no flag is raised
  // automatically. The operator then has to name the winner.
  return flag && wallClockMillis(flag.checkered_at_ts)! > decidedAt ? flag : null;
}

/** Returns the flag at the first of these crossings that closes a lap before anyone else has closed it. */
function firstNewLap(
  closings: Closing[],
  everyone: () => Iterable<Rider>,
  counts: (closing: Closing) => boolean = () => true,
): CheckeredFlag | null {
  const wasClosedBefore = earlierClosings(everyone, counts);
  const first = closings.sort(inOrderOfCrossing).find(({ lap, at }) => !wasClosedBefore(lap, at));
  return first ? flagAt(first) : null;
}

/**
 * Returns a function that checks whether anyone had closed a given lap, or a later one, before a given time. Large
 * fields close thousands of laps after the time limit. The function therefore checks participants one by one, and stops
 * as soon as it knows the answer.
 */
function earlierClosings(everyone: () => Iterable<Rider>, counts: (closing: Closing) => boolean) {
  const unread = everyone()[Symbol.iterator]();
  /** When each lap was first closed by the participants checked so far. */
  const firstClosed = new Map<number, number>();
  const isKnown = (lap: number, before: number) => {
    for (const [closed, at] of firstClosed) if (closed >= lap && at < before) return true;
    return false;
  };
  return (lap: number, before: number): boolean => {
    while (!isKnown(lap, before)) {
      const next = unread.next();
      if (next.done) return false;
      for (const closing of closingsOf(next.value)) {
        const isFirst = closing.at < (firstClosed.get(closing.lap) ?? Infinity);
        if (isFirst && counts(closing)) firstClosed.set(closing.lap, closing.at);
      }
    }
    return true;
  };
}

export interface Closing {
  participant: StoredParticipant;
  passing: StoredPassing;
  at: number;
  lap: number;
}

export function closingsOf({ participant, passings }: Rider, sinceLap = 0): Closing[] {
  const closings = [];
  for (const passing of passings) {
    if ((passing.virtual_lap ?? 0) < sinceLap) continue;
    const at = passing.closes_lap && isCounted(passing.status) ? wallClockMillis(passing.timestamp) : null;
    if (at !== null) closings.push({ participant, passing, at, lap: passing.virtual_lap ?? 0 });
  }
  return closings;
}
