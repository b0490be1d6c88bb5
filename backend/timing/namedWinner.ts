import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredCheckpoint, StoredRace } from '../storage/records';
import type { WinnerWord } from '../storage/timingFacts';
import {
  closingsOf,
  createTimeLimit,
  flagAt,
  type CheckeredFlag,
  type Closing,
  type Rider,
} from './checkeredFlag';

export interface RiddenLaps {
  race: StoredRace;
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  /** The named winner with all their laps, as if there were no flag. */
  winner: Rider;
  /** Participants who were the winner before, also with all their laps. */
  formerWinners: readonly Rider[];
  /** Returns the participants who may have closed this number of laps, with their laps up to the current flag. */
  candidatesFor(laps: number): Iterable<Rider>;
  /** Returns the participants who were read after the given moment, with all their laps. */
  readSince(moment: string): Iterable<Rider>;
}

/**
 * Returns the flag of the winner whom the operator has named. If a former winner has already been shown the flag, it
 * stays at that winner's crossing, unless the new winner would lose a lap. The flag depends only on the laps, not on
 * when the winner was named or when the readings arrived.
 */
export function flagOfNamed(decision: WinnerWord, laps: RiddenLaps): CheckeredFlag {
  const { winner, formerWinners } = laps;
  const timeEnd = findTimeEnd(laps);
  const endOf = (rider: Rider) => lastCrossing(rider, decision, laps, timeEnd);
  const own = endOf(winner);
  const ridden = closingsOf(winner).filter(({ at }) => own && at <= own.at);
  // The winner finishes at their own first crossing after the flag.
  const costsLap = (end: Closing) => ridden.filter(({ at }) => at > end.at).length > 1;
  const ends = [own, ...formerWinners.map(endOf)].flatMap((end) => (end && !costsLap(end) ? end : []));
  const [first] = ends.sort((a, b) => b.lap - a.lap || a.at - b.at);
  const { participant_token: checkered_by } = winner.participant;
  if (first) return { ...flagAt(first), checkered_by };
  const { at, lap } = timeEnd ?? { at: decision.at, lap: 1 };
  return { checkered_by, checkered_at_ts: at, checkered_virtual_lap: lap };
}

/** The time limit of a race that continued until the limit, and the first lap that nobody had closed by then. */
interface TimeEnd {
  at: string;
  lap: number;
}

function findTimeEnd(laps: RiddenLaps): TimeEnd | null {
  const { race, winner, checkpoints } = laps;
  const { endsAt } = createTimeLimit(race, winner.participant, checkpoints);
  if (race.target_laps || !race.duration_limit_ms || endsAt === null) return null;
  const at = formatWallClock(endsAt);
  const isRunOn = hasRunOn(laps, winner) || some(laps.readSince(at), (rider) => hasRunOn(laps, rider));
  return isRunOn ? { at, lap: 1 + lapsWithinTime(laps) } : null;
}

/** Returns the crossing at which a participant ended the race, assuming that they are the winner. */
function lastCrossing(
  rider: Rider,
  decision: WinnerWord,
  { race, checkpoints, readSince }: RiddenLaps,
  timeEnd: TimeEnd | null,
): Closing | undefined {
  const closings = closingsOf(rider).sort((a, b) => a.at - b.at);
  const isBeforeDecision = ({ at }: Closing) => at <= wallClockMillis(decision.at)!;
  if (!timeEnd) {
    const target = closings.find(({ lap }) => decision.says === 'HAS_WON' && lap === race.target_laps);
    return target ?? closings.findLast(isBeforeDecision);
  }
  const endsRace = ({ lap }: Closing) => lap >= timeEnd.lap;
  const wasEnded = () =>
    some(readSince(timeEnd.at), (each) => closingsOf(each, timeEnd.lap).some(isBeforeDecision));
  const late = closings.filter(createTimeLimit(race, rider.participant, checkpoints).isOver);
  const beforeDecision = late.filter(isBeforeDecision);
  // If the race was still going on when the operator named the winner, later laps count, too.
  const isRacing = late.length > beforeDecision.length && !beforeDecision.some(endsRace) && !wasEnded();
  const ridden = isRacing ? late : beforeDecision;
  // A participant without a crossing after the time limit had already gone home. There is then no last crossing.
  return ridden.find(endsRace) ?? ridden.at(-1);
}

/**
 * Whether a participant continued to race past the time limit. This is assumed if the lap that they closed after the
 * limit took less than twice their average lap time.
 */
function hasRunOn({ race, checkpoints }: RiddenLaps, rider: Rider): boolean {
  const { isOver, racedAt } = createTimeLimit(race, rider.participant, checkpoints);
  const closings = closingsOf(rider).sort((a, b) => a.at - b.at);
  const next = closings.findIndex(isOver);
  const last = closings[next - 1];
  if (!last) return false;
  return racedAt(closings[next]!) - racedAt(last) < (2 * racedAt(last)) / last.lap;
}

/** Returns the highest number of laps that anyone had closed by the time limit. */
function lapsWithinTime({ race, checkpoints, winner, candidatesFor }: RiddenLaps): number {
  const mostOf = (rider: Rider, most: number) => {
    const { isOver } = createTimeLimit(race, rider.participant, checkpoints);
    const further = closingsOf(rider, most + 1).filter((closing) => !isOver(closing));
    return further.reduce((laps, { lap }) => Math.max(laps, lap), most);
  };
  let most = mostOf(winner, 0);
  for (const rider of candidatesFor(most + 1)) most = mostOf(rider, most);
  return most;
}

function some<Item>(items: Iterable<Item>, matches: (item: Item) => boolean): boolean {
  for (const item of items) if (matches(item)) return true;
  return false;
}
