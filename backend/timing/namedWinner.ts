import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { StoredCheckpoint, StoredRace } from '../storage/records';
import type { WinnerWord } from '../storage/timingFacts';
import {
  closingsOf,
  createTimeLimit,
  flagAt,
  type CheckeredFlag,
  type Closing,
  type Lapper,
} from './checkeredFlag';

/** The laps of a race as its named winner's flag asks for them. */
export interface RiddenLaps {
  race: StoredRace;
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  /** As if no flag had ended his race. */
  winner: Lapper;
  /** Up to the present flag: of those who may have closed so many. */
  ofThoseWith(laps: number): Iterable<Lapper>;
  /** Those who were read after a moment, as if no flag had ended their race. */
  readSince(moment: string): Iterable<Lapper>;
}

/**
 * The flag of the winner whom the operator has named. It follows from the laps alone, so it does not matter when he was
 * named, nor when his crossings were read.
 */
export function flagOfNamed(word: WinnerWord, laps: RiddenLaps): CheckeredFlag {
  const { race, winner } = laps;
  const closings = closingsOf(winner).sort((a, b) => a.at - b.at);
  const hasWon = word.says === 'HAS_WON';
  const target = closings.find(({ lap }) => hasWon && lap === race.target_laps);
  if (target) return flagAt(target);

  const timeEnd = race.target_laps ? null : flagAfterTime(word, laps, closings);
  if (timeEnd) return timeEnd;
  const last = closings.findLast(({ at }) => at <= wallClockMillis(word.at)!);
  return last ? flagAt(last) : flagWithoutCrossing(winner, word.at, 1);
}

/**
 * A race for a time that ran on until then ends with the winner's first crossing after it that closes a lap which nobody
 * had closed within the time; null for one that was ended before.
 */
function flagAfterTime(
  word: WinnerWord,
  laps: RiddenLaps,
  closings: readonly Closing[],
): CheckeredFlag | null {
  const { race, winner, checkpoints } = laps;
  const limit = createTimeLimit(race, winner.participant, checkpoints);
  if (!race.duration_limit_ms || limit.endsAt === null) return null;
  const endsAt = formatWallClock(limit.endsAt);
  if (!hasRunOn(laps, winner) && !some(laps.readSince(endsAt), (lapper) => hasRunOn(laps, lapper)))
    return null;

  const lastLap = 1 + lapsWithinTime(laps);
  const endsRace = ({ lap }: Closing) => lap >= lastLap;
  const isSaid = ({ at }: Closing) => at <= wallClockMillis(word.at)!;
  const wasEnded = () => some(laps.readSince(endsAt), (lapper) => closingsOf(lapper, lastLap).some(isSaid));
  const late = closings.filter(limit.isOver);
  const said = late.filter(isSaid);
  // What he rides after the race, and after the word, is none of it.
  const isRacing = late.length > said.length && !said.some(endsRace) && !wasEnded();
  const ridden = isRacing ? late : said;
  const end = ridden.find(endsRace) ?? ridden.at(-1);
  // Without one he had gone home.
  return end ? flagAt(end) : flagWithoutCrossing(winner, endsAt, lastLap);
}

/** Whether somebody closed a lap within the time and went on: the next one took him less than two of his laps. */
function hasRunOn({ race, checkpoints }: RiddenLaps, lapper: Lapper): boolean {
  const { isOver, racedAt } = createTimeLimit(race, lapper.participant, checkpoints);
  const closings = closingsOf(lapper).sort((a, b) => a.at - b.at);
  const next = closings.findIndex(isOver);
  const last = closings[next - 1];
  if (!last) return false;
  return racedAt(closings[next]!) - racedAt(last) < (2 * racedAt(last)) / last.lap;
}

/** The most laps that anybody had closed when the time was over. */
function lapsWithinTime({ race, checkpoints, winner, ofThoseWith }: RiddenLaps): number {
  const mostOf = (lapper: Lapper, most: number) => {
    const { isOver } = createTimeLimit(race, lapper.participant, checkpoints);
    const further = closingsOf(lapper, most + 1).filter((closing) => !isOver(closing));
    return further.reduce((laps, { lap }) => Math.max(laps, lap), most);
  };
  let most = mostOf(winner, 0);
  for (const lapper of ofThoseWith(most + 1)) most = mostOf(lapper, most);
  return most;
}

function some<Item>(items: Iterable<Item>, isMeant: (item: Item) => boolean): boolean {
  for (const item of items) if (isMeant(item)) return true;
  return false;
}

const flagWithoutCrossing = (
  { participant }: Lapper,
  checkered_at_ts: string,
  checkered_virtual_lap: number,
) => ({ checkered_by: participant.participant_token, checkered_at_ts, checkered_virtual_lap });
