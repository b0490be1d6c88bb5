import { MINUTE } from '../../renderer/domain/formats/calendar';
import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import { CHECKPOINT_TYPE } from '../../renderer/domain/rules/domainConstants';
import { isTyped } from '../storage/readingIndex';
import type { StoredCheckpoint } from '../storage/records';
import { isAnywhere, isAt, type Reading } from './course';
import { bounceMillis } from './crossings';
import { EARLY_MS, isJustBefore } from './ownStart';

/** What a row is worth, in steps of half an entry. */
const ENTRY = 2;
const START_THAT_WAS_READ = 3;
/** Before his wave's start: he ran with an earlier one, or he waits on the mat. */
const START_BEFORE_WAVE = 2;
/** Just before it: he has rather left then than waited. Decides only between rows that are else equal. */
const START_JUST_BEFORE_WAVE = 2.25;
/** He was read elsewhere a while before: he has come late if more follows, and else is home. */
const LATE_START = 1;
const FINISH_PASSED_OVER = 3;
/** Who is still on his rounds often passes beside the finish: one more split and the finish again tell against it. */
const FINISH_PASSED_OVER_IN_ROUNDS = 1;
const NAMED_LAP = 1;
/** Decides only between rows that are else equal. */
const PASSED_OVER = 2 ** -20;

/** So long after his start, or after a round, somebody may still be about the mat. */
export const ABOUT_MAT_MS = 5 * MINUTE;
/** Nobody finishes sooner, nor within a minute where checkpoints lie between. */
const SHORTEST_RACE_MS = 20_000;

/** What a classical race and its participant's start ask of a row. */
export interface RowRules {
  entries: readonly RaceCheckpoint[];
  /** Of the START among the entries; -1 in a race without one. */
  start: number;
  /** The course never leads back to it. */
  isStartPassedOnce: boolean;
  /** When the first wave starts, and when his own does. */
  gun: number;
  waveStart: number;
  /** The last crossing of the start counts, and not the first. */
  isLastStart: boolean;
  /** Who was not read at the start may finish. */
  isStartOptional: boolean;
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
}

export interface Crossing {
  reading: Reading;
  /** Of a crossing that the operator validated: the entries that he leaves it, and the one that he named. */
  byHand?: { entries: readonly number[]; named: number };
}

/** Some of a participant's crossings at entries in their order, told from the last one. */
export interface Row {
  /** -1 before anything was read. */
  entry: number;
  crossing: Crossing | null;
  before: Row | null;
  /** Its START, if that was read. */
  start: Row | null;
  /** What it is worth if nothing more comes. */
  value: number;
}

/** A row that may go on, and what it is worth for that after all that it has passed over since. */
interface Way {
  row: Row;
  value: number;
  hasPassedFinish: boolean;
}

const NOTHING_READ: Row = { entry: -1, crossing: null, before: null, start: null, value: 0 };
/** Behind what the operator validated every row with it is better than none, whatever it has passed over. */
const NOTHING_BY_HAND: Row = { ...NOTHING_READ, value: -Infinity };

/**
 * The row that fits a participant's crossings best. They are taken in the order of time, and the best way to each entry
 * is kept: what the first ones seemed to tell is overruled when later ones tell better.
 */
export function bestRow(crossings: readonly Crossing[], rules: RowRules): Row {
  return rowInTurn(crossings, rules) ?? new RowSearch(rules).rowOf(crossings);
}

/** Nearly everybody was read once at each mat in turn. */
function rowInTurn(crossings: readonly Crossing[], rules: RowRules): Row | null {
  let row = NOTHING_READ;
  for (const crossing of crossings) {
    const entry = rules.entries.findIndex((_, index) => index > row.entry && fits(crossing, index, rules));
    const isBeforeWave = entry === rules.start && crossing.reading.at < rules.waveStart;
    if (entry === -1 || crossing.byHand || isBeforeWave || !mayFollow(row, crossing, entry, rules))
      return null;
    row = extended(row, crossing, entry, 0, rules);
  }
  return row;
}

/** A bib is typed at the start only where somebody has to be read there. */
function fits({ reading }: Crossing, entry: number, { entries, start, isStartOptional }: RowRules): boolean {
  const isPossible = entry !== start || !isStartOptional || !isAnywhere(reading);
  return isPossible && isAt(reading.places, entries[entry]!.checkpoint_token);
}

function extended(before: Row, crossing: Crossing, entry: number, value: number, rules: RowRules): Row {
  const row: Row = { entry, crossing, before, start: before.start, value };
  if (entry === rules.start) row.start = row;
  return row;
}

/** Whether a crossing can be at an entry when the row before it is true. */
function mayFollow(row: Row, crossing: Crossing, entry: number, rules: RowRules): boolean {
  const { at, passing } = crossing.reading;
  if (crossing.byHand || entry === rules.start) return true;
  if (!row.start && at < rules.waveStart) return false;
  if (isCrossedAgain(row, at, entry, rules)) return false;
  const isFromStart = row === row.start && !row.crossing!.byHand;
  return !isFromStart || isTyped(passing) || hasLeftStart(row, crossing.reading, entry, rules);
}

/** Within its bounce time nobody passes a checkpoint twice. */
function isCrossedAgain(row: Row, at: number, entry: number, { entries, checkpoints }: RowRules): boolean {
  const place = entries[entry]!.checkpoint_token;
  const bounce = bounceMillis(checkpoints.get(place ?? ''));
  for (let earlier: Row | null = row; earlier?.crossing; earlier = earlier.before) {
    if (at - earlier.crossing.reading.at >= bounce) return false;
    if (entries[earlier.entry]!.checkpoint_token === place) return true;
  }
  return false;
}

/** Whoever is read next after his start may still be about it: he waits, comes back, or crosses a finish beside it. */
function hasLeftStart(start: Row, { at, places }: Reading, entry: number, rules: RowRules): boolean {
  const startedAt = start.crossing!.reading.at;
  const { checkpoint_token, checkpoint_type } = rules.entries[entry]!;
  const bounce = bounceMillis(rules.checkpoints.get(checkpoint_token ?? ''));
  const legs = entry - rules.start;
  if (isAt(places, rules.entries[rules.start]!.checkpoint_token)) {
    const leg = startedAt < rules.waveStart - EARLY_MS ? ABOUT_MAT_MS : Math.min(bounce, MINUTE);
    return at - Math.max(startedAt, rules.waveStart) >= legs * leg;
  }
  if (checkpoint_type !== CHECKPOINT_TYPE.FINISH) return true;
  return at - startedAt >= Math.min(bounce, legs > 1 ? MINUTE : SHORTEST_RACE_MS);
}

/** Between equal rows the one that has come less far holds: a mat that reads beside the course skips nothing. */
function isWorthMore(row: Row, other: Row): boolean {
  const more = Math.round(row.value) - Math.round(other.value) || other.entry - row.entry;
  return more === 0 ? row.value > other.value : more > 0;
}

/** The course passes the mat of a split more than once. */
function hasRounds({ entries }: RowRules): boolean {
  const splits = entries.filter((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE);
  return new Set(splits.map((entry) => entry.checkpoint_token)).size < splits.length;
}

class RowSearch {
  readonly #rules: RowRules;
  /** The best way to each entry, by its index; the first one has not begun. */
  #ways: Way[] = [{ row: NOTHING_READ, value: 0, hasPassedFinish: false }];
  #best = NOTHING_READ;
  readonly #finishPassedOver: number;
  /** They were last read at the start, between the waves, and the course never leads back there. */
  #isWaiting = false;

  constructor(rules: RowRules) {
    this.#rules = rules;
    this.#finishPassedOver = hasRounds(rules) ? FINISH_PASSED_OVER_IN_ROUNDS : FINISH_PASSED_OVER;
  }

  rowOf(crossings: readonly Crossing[]): Row {
    for (const crossing of crossings) this.#add(crossing);
    return this.#best;
  }

  #add(crossing: Crossing) {
    const ways = this.#entriesOf(crossing).flatMap((entry) => this.#wayTo(entry, crossing) ?? []);
    if (crossing.byHand) this.#keepLater(crossing.byHand.entries);
    else for (const way of this.#ways) this.#passOver(way, crossing.reading);
    for (const way of ways) this.#put(way);
  }

  #entriesOf(crossing: Crossing): readonly number[] {
    if (crossing.byHand) return crossing.byHand.entries;
    return this.#rules.entries.flatMap((_, index) => (fits(crossing, index, this.#rules) ? index : []));
  }

  #wayTo(entry: number, crossing: Crossing): Way | null {
    const { start } = this.#rules;
    if (entry === start && !crossing.byHand && !this.#isStartOpen()) return null;
    let best: Way | undefined;
    for (const way of this.#ways) {
      const isNext = entry === start ? way.row === NOTHING_READ : way.row.entry < entry;
      if (!isNext || way.value <= (best?.value ?? -Infinity)) continue;
      if (mayFollow(way.row, crossing, entry, this.#rules)) best = way;
    }
    if (!best) return null;
    const value = best.value + this.#worthOf(entry, crossing, best);
    const row = extended(best.row, crossing, entry, value, this.#rules);
    return { ...best, row, value };
  }

  /** The first crossing of the start since his wave's counts, and without one the last before it. */
  #isStartOpen(): boolean {
    const { waveStart, isLastStart } = this.#rules;
    const present = this.#wayFromStart()?.row.crossing;
    if (!present) return true;
    return !present.byHand && (isLastStart || present.reading.at < waveStart);
  }

  #wayFromStart(): Way | undefined {
    return this.#ways.find(({ row }) => row.entry === this.#rules.start);
  }

  #worthOf(entry: number, { reading, byHand }: Crossing, before: Way): number {
    const { start, waveStart } = this.#rules;
    if (entry !== start) return byHand?.named === entry ? ENTRY + NAMED_LAP : ENTRY;
    if (byHand) return START_THAT_WAS_READ;
    if (isJustBefore(reading.at, waveStart)) return START_JUST_BEFORE_WAVE;
    if (reading.at < waveStart) return START_BEFORE_WAVE;
    return Math.min(START_THAT_WAS_READ, this.#mostFromStart(reading.at) - before.value);
  }

  /**
   * What a row is worth at most that starts now. Who was read before, and comes over the start's line when his wave has
   * left it, is rather home, unless he had only waited.
   */
  #mostFromStart(at: number): number {
    const { waveStart, isStartOptional } = this.#rules;
    const present = this.#wayFromStart();
    if (present) return at < waveStart + MINUTE || this.#isWaiting ? Infinity : present.row.value;
    const last = this.#best.crossing?.reading;
    if (!last) return Infinity;
    // Nothing else could count, so only two checkpoints tell that this is no start.
    if (!isStartOptional) return ENTRY;
    if (at >= waveStart + ABOUT_MAT_MS) return 0;
    // He may have passed a finish on his way to the start.
    return at < last.at + MINUTE ? Infinity : LATE_START;
  }

  #passOver(way: Way, reading: Reading) {
    const { entries, waveStart, isStartOptional } = this.#rules;
    const { entry, start, crossing } = way.row;
    if (entry === entries.length - 1 || (!start && !isStartOptional)) return;
    const startedAt = Math.max(start?.crossing?.reading.at ?? waveStart, waveStart);
    if (reading.at < startedAt + ABOUT_MAT_MS) return;
    const isSameMat = crossing !== null && isAt(reading.places, entries[entry]!.checkpoint_token);
    if (isSameMat && reading.at < crossing.reading.at + ABOUT_MAT_MS) return;
    const isFinish = entries.some(
      (each) =>
        each.checkpoint_type === CHECKPOINT_TYPE.FINISH && isAt(reading.places, each.checkpoint_token),
    );
    if (isFinish && !isAnywhere(reading)) {
      way.value -= this.#finishPassedOver;
      way.hasPassedFinish = true;
    } else way.value -= way.hasPassedFinish ? ENTRY : PASSED_OVER;
  }

  #put(way: Way) {
    const { row } = way;
    const index = this.#ways.findIndex((other) => other.row.entry === row.entry);
    const present = this.#ways[index];
    // It is open only to a start that takes the place of the one before: see `#isStartOpen`.
    const isNewStart = row.entry === this.#rules.start;
    if (!present) this.#ways.push(way);
    else if (isNewStart || way.value > present.value) this.#ways[index] = way;

    const isBetter = isWorthMore(row, this.#best);
    const isReplaced = isNewStart && present && (this.#best === present.row || this.#hasOnlyWaited());
    if (isBetter || isReplaced) this.#setBest(row);
  }

  #setBest(row: Row) {
    const { start, gun, waveStart, isStartPassedOnce } = this.#rules;
    const { at } = row.crossing!.reading;
    this.#best = row;
    if (row.entry !== start) this.#isWaiting &&= at < waveStart + ABOUT_MAT_MS;
    else this.#isWaiting = isStartPassedOnce && at >= gun + MINUTE && at < waveStart - EARLY_MS;
  }

  /**
   * Participants who come to the start again had not finished before their wave left: they crossed start and finish while
   * they waited. A split between the two shows that they ran.
   */
  #hasOnlyWaited(): boolean {
    const { before, start, crossing } = this.#best;
    return this.#isWaiting && before === start && crossing!.reading.at < this.#rules.waveStart;
  }

  /**
   * What the operator validated is in the row. Only where it comes out of turn, after a later entry elsewhere, the row
   * goes on beside it.
   */
  #keepLater(entries: readonly number[]) {
    const tokenOf = (entry: number) => this.#rules.entries[entry]?.checkpoint_token;
    const isLater = ({ row }: Way) =>
      row.entry > entries.at(-1)! && tokenOf(row.entry) !== tokenOf(entries[0]!);
    this.#ways = this.#ways.filter(isLater);
    this.#best = NOTHING_BY_HAND;
    for (const { row } of this.#ways) if (isWorthMore(row, this.#best)) this.#best = row;
  }
}
