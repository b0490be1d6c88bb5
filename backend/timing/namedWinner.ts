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
  /** The same of those who were the winner before. */
  formers: readonly Lapper[];
  /** Up to the present flag: of those who may have closed so many. */
  ofThoseWith(laps: number): Iterable<Lapper>;
  /** Those who were read after a moment, as if no flag had ended their race. */
  readSince(moment: string): Iterable<Lapper>;
}

/**
 * The flag of the winner whom the operator has named. Where it was shown to somebody who was the winner before him, it
 * stays there, unless that costs him a lap. It follows from the laps alone, so it does not matter when he was named, nor
 * when his crossings were read.
 */
export function flagOfNamed(word: WinnerWord, laps: RiddenLaps): CheckeredFlag {
  const { winner, formers } = laps;
  const timeEnd = endOfTime(laps);
  const endOf = (lapper: Lapper) => lastCrossing(lapper, word, laps, timeEnd);
  const own = endOf(winner);
  const ridden = closingsOf(winner).filter(({ at }) => own && at <= own.at);
  // He finishes with his first crossing after it.
  const costsLap = (end: Closing) => ridden.filter(({ at }) => at > end.at).length > 1;
  const ends = [own, ...formers.map(endOf)].flatMap((end) => (end && !costsLap(end) ? end : []));
  const [first] = ends.sort((a, b) => b.lap - a.lap || a.at - b.at);
  const { participant_token: checkered_by } = winner.participant;
  if (first) return { ...flagAt(first), checkered_by };
  const { at, lap } = timeEnd ?? { at: word.at, lap: 1 };
  return { checkered_by, checkered_at_ts: at, checkered_virtual_lap: lap };
}

/** When the time of a race was over that ran on until then, with the lap that nobody had closed yet. */
interface TimeEnd {
  at: string;
  lap: number;
}

function endOfTime(laps: RiddenLaps): TimeEnd | null {
  const { race, winner, checkpoints } = laps;
  const { endsAt } = createTimeLimit(race, winner.participant, checkpoints);
  if (race.target_laps || !race.duration_limit_ms || endsAt === null) return null;
  const at = formatWallClock(endsAt);
  const isRunOn = hasRunOn(laps, winner) || some(laps.readSince(at), (lapper) => hasRunOn(laps, lapper));
  return isRunOn ? { at, lap: 1 + lapsWithinTime(laps) } : null;
}

/** The crossing with which somebody ended the race, if he has won it. */
function lastCrossing(
  lapper: Lapper,
  word: WinnerWord,
  { race, checkpoints, readSince }: RiddenLaps,
  timeEnd: TimeEnd | null,
): Closing | undefined {
  const closings = closingsOf(lapper).sort((a, b) => a.at - b.at);
  const isSaid = ({ at }: Closing) => at <= wallClockMillis(word.at)!;
  if (!timeEnd) {
    const target = closings.find(({ lap }) => word.says === 'HAS_WON' && lap === race.target_laps);
    return target ?? closings.findLast(isSaid);
  }
  const endsRace = ({ lap }: Closing) => lap >= timeEnd.lap;
  const wasEnded = () => some(readSince(timeEnd.at), (each) => closingsOf(each, timeEnd.lap).some(isSaid));
  const late = closings.filter(createTimeLimit(race, lapper.participant, checkpoints).isOver);
  const said = late.filter(isSaid);
  // What he rides after the race, and after the word, is none of it.
  const isRacing = late.length > said.length && !said.some(endsRace) && !wasEnded();
  const ridden = isRacing ? late : said;
  // Without one he had gone home.
  return ridden.find(endsRace) ?? ridden.at(-1);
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
