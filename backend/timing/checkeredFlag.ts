import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { byBib } from '../../renderer/domain/results/resultRows';
import { raisesFlagItself } from '../../renderer/domain/rules/checkeredFlag';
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

/** What the operator has said stays. */
export const NO_FLAG = {
  checkered_by: null,
  checkered_at_ts: null,
  checkered_virtual_lap: null,
  flag_found_without: null,
  flag_moved_from: null,
};

type Checkpoints = ReadonlyMap<string, StoredCheckpoint>;

export interface Lapper {
  participant: StoredParticipant;
  passings: Iterable<StoredPassing>;
}

/** Whether the race shows its flag by itself, and hasn't yet. */
export const awaitsFlag = (race: StoredRace): boolean => flagShownAt(race) === null && raisesFlagItself(race);

export const isSameFlag = (race: StoredRace, flag: CheckeredFlag): boolean =>
  race.checkered_by === flag.checkered_by &&
  race.checkered_at_ts === flag.checkered_at_ts &&
  race.checkered_virtual_lap === flag.checkered_virtual_lap;

/** The operator's word on the winner. */
export const wordOn = (race: StoredRace): WinnerWord | null =>
  race.winner_word && isSinceStart(race, race.winner_word.at) ? race.winner_word : null;

/** The operator has named the winner: so the flag does not go up by itself. */
export function namedWinner(race: StoredRace): WinnerWord | null {
  const word = wordOn(race);
  return word?.says === 'HAS_NOT_WON' ? null : word;
}

/** Who crossed the line with the flag, or was named, is now the other of two; undefined when it was neither of them. */
export function withOtherWinner(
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

/** Whether a lap was closed after the time of the race was over. Penalties do not move that. */
export function createTimeLimit(race: StoredRace, participant: StoredParticipant, checkpoints: Checkpoints) {
  const clock = createTimeTrialClock({ race, participant });
  const racedAt = ({ passing, at }: Closing) =>
    clock.activeAt(at, checkpoints.get(passing.checkpoint_token ?? '')) ?? 0;
  const limit = race.duration_limit_ms || Infinity;
  return { racedAt, isOver: (closing: Closing) => racedAt(closing) > limit, endsAt: clock.momentOf(limit) };
}

/** The crossings that can end a participant's race: of the target lap, or after the time is over. */
function finalClosings(race: StoredRace, lapper: Lapper, checkpoints: Checkpoints): Closing[] {
  if (race.target_laps) return closingsOf(lapper).filter(({ lap }) => lap === race.target_laps);
  return closingsOf(lapper).filter(createTimeLimit(race, lapper.participant, checkpoints).isOver);
}

/** Of two who cross the line together the first is who stands first in the results, whoever was read first. */
function inOrderOfCrossing(a: Closing, b: Closing): number {
  return a.at - b.at || b.lap - a.lap || byBib(a.participant, b.participant);
}

/**
 * Where a flag that went up by itself stands after laps before it have changed. Null when nobody has won up to its
 * moment: what was read after it then has to be counted first.
 */
export function flagFoundAgain(
  race: StoredRace,
  lappers: Lapper[],
  checkpoints: Checkpoints,
): CheckeredFlag | null {
  const flag = raisesFlagItself(race) ? findCheckeredFlag(race, lappers, checkpoints, () => lappers) : null;
  return flag && flag.checkered_at_ts <= race.checkered_at_ts! ? flag : null;
}

/**
 * The flag that one of these participants raises: by closing the target lap before anyone else, or, once the time is
 * over, by closing a lap that nobody has closed yet.
 */
export function findCheckeredFlag(
  race: StoredRace,
  lappers: Lapper[],
  checkpoints: Checkpoints,
  everyone: () => Iterable<Lapper>,
): CheckeredFlag | null {
  const finalOf = (lapper: Lapper) => finalClosings(race, lapper, checkpoints);
  const closings = lappers.flatMap(finalOf);
  const word = wordOn(race);
  if (!word || closings.length === 0) return firstNewLap(closings, everyone);

  const saidAt = wallClockMillis(word.at)!;
  const all = [...everyone()];
  const loser = all.filter(({ participant }) => participant.participant_token === word.participant_token);
  const refused = new Set(loser.flatMap(finalOf).flatMap(({ passing, at }) => (at <= saidAt ? passing : [])));
  const isOpen = ({ passing }: Closing) => !refused.has(passing);
  const flag = firstNewLap(all.flatMap(finalOf).filter(isOpen), () => all, isOpen);
  // Had another ended the race by then, the operator is to name the winner.
  return flag && wallClockMillis(flag.checkered_at_ts)! > saidAt ? flag : null;
}

/** The flag at the first of these crossings that closes a lap which nobody has closed before. */
function firstNewLap(
  closings: Closing[],
  everyone: () => Iterable<Lapper>,
  counts: (closing: Closing) => boolean = () => true,
): CheckeredFlag | null {
  const wasClosedBefore = earlierClosings(everyone, counts);
  const first = closings.sort(inOrderOfCrossing).find(({ lap, at }) => !wasClosedBefore(lap, at));
  return first ? flagAt(first) : null;
}

/**
 * Tells whether anyone had closed a lap, or a later one, before a moment. Large fields close thousands of laps after
 * the time is over: so each participant is read once, and only when those before him don't tell.
 */
function earlierClosings(everyone: () => Iterable<Lapper>, counts: (closing: Closing) => boolean) {
  const unread = everyone()[Symbol.iterator]();
  /** When each lap was first closed, as far as the participants were read. */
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

/** The laps that a participant has closed, from one on. */
export function closingsOf({ participant, passings }: Lapper, sinceLap = 0): Closing[] {
  const closings = [];
  for (const passing of passings) {
    if ((passing.virtual_lap ?? 0) < sinceLap) continue;
    const at = passing.closes_lap && isCounted(passing.status) ? wallClockMillis(passing.timestamp) : null;
    if (at !== null) closings.push({ participant, passing, at, lap: passing.virtual_lap ?? 0 });
  }
  return closings;
}
