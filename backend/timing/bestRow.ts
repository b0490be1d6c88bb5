import { MINUTE } from '../../renderer/domain/formats/calendar';
import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import { CHECKPOINT_TYPE } from '../../renderer/domain/rules/domainConstants';
import { isTyped } from '../storage/readingIndex';
import type { StoredCheckpoint } from '../storage/records';
import { isAnywhere, isAt, type Reading } from './course';
import { bounceMillis } from './crossings';
import { EARLY_MS, isJustBefore } from './ownStart';

/**
 * The constants from here to `SKIPPED_CROSSING` are points. A row gains points for each filled entry, and loses points
 * for each skipped crossing.
 */
const ENTRY = 2;
const START_READ = 3;
/**
 * A start that was read before the participant's wave started. The participant either ran with an earlier wave or was
 * waiting on the mat.
 */
const START_BEFORE_WAVE = 2;
/**
 * A start that was read just before the participant's wave started. The participant probably left with the wave. The
 * extra quarter of a point only decides between rows that are otherwise equal.
 */
const START_JUST_BEFORE_WAVE = 2.25;
/**
 * A start that was read at least a minute after a crossing elsewhere. If more crossings follow this start, the
 * participant started late. Otherwise, they had already finished.
 */
const LATE_START = 1;
const SKIPPED_FINISH = 3;
/**
 * In a race with rounds, participants are often read when they pass close to the finish. Skipping such a reading must
 * cost less than the split and the finish that follow it.
 */
const SKIPPED_FINISH_IN_ROUNDS = 1;
const NAMED_LAP = 1;
/** So small that it only decides between rows that are otherwise equal. */
const SKIPPED_CROSSING = 2 ** -20;

/** Participants may stay near the mat for this long after their start or after a round. */
export const NEAR_MAT_MS = 5 * MINUTE;
/** Minimum time from the start to the finish. If the course has checkpoints in between, the minimum is one minute. */
const SHORTEST_RACE_MS = 20_000;

/**
 * The checkpoints of a classical race's course (`entries`), and the rules for matching a participant's crossings with
 * them.
 */
export interface RowRules {
  entries: readonly RaceCheckpoint[];
  /** The index of the start among the entries, or -1. */
  start: number;
  /** Whether the course never leads back to the mat of the start. */
  isStartPassedOnce: boolean;
  /** The gun time from which the participant is timed. Their own wave may start later, at `waveStart`. */
  gun: number;
  waveStart: number;
  /** Whether the participant's last crossing of the start counts instead of the first one. */
  isLastStart: boolean;
  /** Whether participants may finish without a reading at the start. */
  isStartOptional: boolean;
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
}

export interface Crossing {
  reading: Reading;
  /**
   * Set only if the operator validated the crossing. `entries` are the entries that it may fill. `named` is the entry
   * that the operator named, or -1.
   */
  byHand?: { entries: readonly number[]; named: number };
}

/**
 * A participant's crossings in course order, each matched with a checkpoint of the course (an index in
 * `RowRules.entries`). Stored as a linked list that starts with the last crossing.
 */
export interface Row {
  /** -1 in the empty row. */
  entry: number;
  crossing: Crossing | null;
  before: Row | null;
  /** The part of the row that ends with the start, if the start was read. */
  start: Row | null;
  /** The score if no more crossings follow. */
  score: number;
}

/** A row that later crossings may extend. Crossings that the row has skipped reduce the score of the path. */
interface Path {
  row: Row;
  score: number;
  hasSkippedFinish: boolean;
}

const EMPTY_ROW: Row = { entry: -1, crossing: null, before: null, start: null, score: 0 };
/**
 * When a validated crossing is added, the best row is reset to this one, so that every row with the validated crossing
 * is better.
 */
const WORST_ROW: Row = { ...EMPTY_ROW, score: -Infinity };

/**
 * Returns the row that best matches a participant's crossings. The search keeps the best path to each entry until all
 * crossings are processed, so that later crossings can change how earlier ones are interpreted.
 */
export function bestRow(crossings: readonly Crossing[], rules: RowRules): Row {
  return rowInOrder(crossings, rules) ?? new RowSearch(rules).rowOf(crossings);
}

/**
 * Returns the row of a participant who was read once at each mat, in the order of the course. All other participants
 * need the full search.
 */
function rowInOrder(crossings: readonly Crossing[], rules: RowRules): Row | null {
  let row = EMPTY_ROW;
  for (const crossing of crossings) {
    const entry = rules.entries.findIndex((_, index) => index > row.entry && fits(crossing, index, rules));
    const isBeforeWave = entry === rules.start && crossing.reading.at < rules.waveStart;
    if (entry === -1 || crossing.byHand || isBeforeWave || !mayFollow(row, crossing, entry, rules))
      return null;
    row = extended(row, crossing, entry, 0, rules);
  }
  return row;
}

/**
 * Whether a crossing may fill this entry. A bib typed without a checkpoint fills the start only if the race requires a
 * start.
 */
function fits({ reading }: Crossing, entry: number, { entries, start, isStartOptional }: RowRules): boolean {
  const isPossible = entry !== start || !isStartOptional || !isAnywhere(reading);
  return isPossible && isAt(reading.places, entries[entry]!.checkpoint_token);
}

function extended(before: Row, crossing: Crossing, entry: number, score: number, rules: RowRules): Row {
  const row: Row = { entry, crossing, before, start: before.start, score };
  if (entry === rules.start) row.start = row;
  return row;
}

function mayFollow(row: Row, crossing: Crossing, entry: number, rules: RowRules): boolean {
  const { at, passing } = crossing.reading;
  if (crossing.byHand || entry === rules.start) return true;
  if (!row.start && at < rules.waveStart) return false;
  if (isCrossedAgain(row, at, entry, rules)) return false;
  const isFromStart = row === row.start && !row.crossing!.byHand;
  return !isFromStart || isTyped(passing) || hasLeftStart(row, crossing.reading, entry, rules);
}

function isCrossedAgain(row: Row, at: number, entry: number, { entries, checkpoints }: RowRules): boolean {
  const place = entries[entry]!.checkpoint_token;
  const bounce = bounceMillis(checkpoints.get(place ?? ''));
  for (let earlier: Row | null = row; earlier?.crossing; earlier = earlier.before) {
    if (at - earlier.crossing.reading.at >= bounce) return false;
    if (entries[earlier.entry]!.checkpoint_token === place) return true;
  }
  return false;
}

/**
 * Whether the participant had really left the start before this reading. Otherwise, they were still waiting there, had
 * come back, or crossed a finish beside the start.
 */
function hasLeftStart(start: Row, { at, places }: Reading, entry: number, rules: RowRules): boolean {
  const startedAt = start.crossing!.reading.at;
  const { checkpoint_token, checkpoint_type } = rules.entries[entry]!;
  const bounce = bounceMillis(rules.checkpoints.get(checkpoint_token ?? ''));
  const legs = entry - rules.start;
  if (isAt(places, rules.entries[rules.start]!.checkpoint_token)) {
    const leg = startedAt < rules.waveStart - EARLY_MS ? NEAR_MAT_MS : Math.min(bounce, MINUTE);
    return at - Math.max(startedAt, rules.waveStart) >= legs * leg;
  }
  if (checkpoint_type !== CHECKPOINT_TYPE.FINISH) return true;
  return at - startedAt >= Math.min(bounce, legs > 1 ? MINUTE : SHORTEST_RACE_MS);
}

/**
 * Whether a row is better than another one. If both have the same score, the row that ends earlier on the course is
 * better. This keeps a row from skipping entries because a mat read a participant beside the course.
 */
function isBetterRow(row: Row, other: Row): boolean {
  const more = Math.round(row.score) - Math.round(other.score) || other.entry - row.entry;
  return more === 0 ? row.score > other.score : more > 0;
}

/**
 * Whether a crossing should continue `path` instead of `other`. If both have the same score, a path with a start is
 * better, because the race may require a start. This matters when participants pass a split on their way to the start.
 */
function isBetterPath(path: Path, other: Path): boolean {
  const more = Math.round(path.score) - Math.round(other.score);
  if (more !== 0) return more > 0;
  const [hasStart, otherHasStart] = [path.row.start !== null, other.row.start !== null];
  return hasStart === otherHasStart ? path.score > other.score : hasStart;
}

function hasRounds({ entries }: RowRules): boolean {
  const splits = entries.filter((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE);
  return new Set(splits.map((entry) => entry.checkpoint_token)).size < splits.length;
}

class RowSearch {
  readonly #rules: RowRules;
  #paths: Path[] = [{ row: EMPTY_ROW, score: 0, hasSkippedFinish: false }];
  #best = EMPTY_ROW;
  readonly #skippedFinish: number;
  /**
   * Whether the participant may have been waiting for their wave. This is possible if they were last read at the start
   * between the first wave and their own, and if the course never leads back to the start.
   */
  #isWaiting = false;

  constructor(rules: RowRules) {
    this.#rules = rules;
    this.#skippedFinish = hasRounds(rules) ? SKIPPED_FINISH_IN_ROUNDS : SKIPPED_FINISH;
  }

  rowOf(crossings: readonly Crossing[]): Row {
    for (const crossing of crossings) this.#add(crossing);
    return this.#best;
  }

  #add(crossing: Crossing) {
    const paths = this.#entriesOf(crossing).flatMap((entry) => this.#pathTo(entry, crossing) ?? []);
    if (crossing.byHand) this.#dropRowsWithout(crossing.byHand.entries);
    else for (const path of this.#paths) this.#skip(path, crossing.reading);
    for (const path of paths) this.#put(path);
  }

  #entriesOf(crossing: Crossing): readonly number[] {
    if (crossing.byHand) return crossing.byHand.entries;
    return this.#rules.entries.flatMap((_, index) => (fits(crossing, index, this.#rules) ? index : []));
  }

  #pathTo(entry: number, crossing: Crossing): Path | null {
    const { start } = this.#rules;
    if (entry === start && !crossing.byHand && !this.#isStartOpen()) return null;
    let best: Path | undefined;
    for (const path of this.#paths) {
      const isNext = entry === start ? path.row === EMPTY_ROW : path.row.entry < entry;
      if (!isNext || (best && !isBetterPath(path, best))) continue;
      if (mayFollow(path.row, crossing, entry, this.#rules)) best = path;
    }
    if (!best) return null;
    const score = best.score + this.#scoreOf(entry, crossing, best);
    const row = extended(best.row, crossing, entry, score, this.#rules);
    return { ...best, row, score };
  }

  /**
   * Whether another crossing may become the participant's start. The first crossing after the start of their wave
   * counts. If there is no such crossing, the last one before the start of their wave counts.
   */
  #isStartOpen(): boolean {
    const { waveStart, isLastStart } = this.#rules;
    const present = this.#pathFromStart()?.row.crossing;
    if (!present) return true;
    return !present.byHand && (isLastStart || present.reading.at < waveStart);
  }

  #pathFromStart(): Path | undefined {
    return this.#paths.find(({ row }) => row.entry === this.#rules.start);
  }

  #scoreOf(entry: number, { reading, byHand }: Crossing, before: Path): number {
    const { start, waveStart } = this.#rules;
    if (entry !== start) return byHand?.named === entry ? ENTRY + NAMED_LAP : ENTRY;
    if (byHand) return START_READ;
    if (isJustBefore(reading.at, waveStart)) return START_JUST_BEFORE_WAVE;
    if (reading.at < waveStart) return START_BEFORE_WAVE;
    return Math.min(START_READ, this.#maxScoreFromStart(reading.at) - before.score);
  }

  /**
   * Returns the highest possible score of a row with a start at this time. Participants who cross the start again after
   * their wave has left have probably finished, unless they had only been waiting.
   */
  #maxScoreFromStart(at: number): number {
    const { waveStart, isStartOptional } = this.#rules;
    const present = this.#pathFromStart();
    if (present) return at < waveStart + MINUTE || this.#isWaiting ? Infinity : present.row.score;
    const last = this.#best.crossing?.reading;
    if (!last) return Infinity;
    // This race requires a start. The crossing is therefore the start, unless the participant had already passed two
    // checkpoints in the right order.
    if (!isStartOptional) return ENTRY;
    if (at >= waveStart + NEAR_MAT_MS) return 0;
    // The participant may have passed a finish on the way to the start.
    return at < last.at + MINUTE ? Infinity : LATE_START;
  }

  #skip(path: Path, reading: Reading) {
    const { entries, waveStart, isStartOptional } = this.#rules;
    const { entry, start, crossing } = path.row;
    if (entry === entries.length - 1 || (!start && !isStartOptional)) return;
    const startedAt = Math.max(start?.crossing?.reading.at ?? waveStart, waveStart);
    if (reading.at < startedAt + NEAR_MAT_MS) return;
    const isSameMat = crossing !== null && isAt(reading.places, entries[entry]!.checkpoint_token);
    if (isSameMat && reading.at < crossing.reading.at + NEAR_MAT_MS) return;
    const isFinish = entries.some(
      (each) =>
        each.checkpoint_type === CHECKPOINT_TYPE.FINISH && isAt(reading.places, each.checkpoint_token),
    );
    if (isFinish && !isAnywhere(reading)) {
      path.score -= this.#skippedFinish;
      path.hasSkippedFinish = true;
    } else path.score -= path.hasSkippedFinish ? ENTRY : SKIPPED_CROSSING;
  }

  #put(path: Path) {
    const { row } = path;
    const index = this.#paths.findIndex((other) => other.row.entry === row.entry);
    const present = this.#paths[index];
    // A new start only gets here if `#isStartOpen` allows it to replace the previous one.
    const isNewStart = row.entry === this.#rules.start;
    if (!present) this.#paths.push(path);
    else if (isNewStart || path.score > present.score) this.#paths[index] = path;

    const isBetter = isBetterRow(row, this.#best);
    const isReplaced = isNewStart && present && (this.#best === present.row || this.#hasOnlyWaited());
    if (isBetter || isReplaced) this.#setBest(row);
  }

  #setBest(row: Row) {
    const { start, gun, waveStart, isStartPassedOnce } = this.#rules;
    const { at } = row.crossing!.reading;
    this.#best = row;
    if (row.entry !== start) this.#isWaiting &&= at < waveStart + NEAR_MAT_MS;
    else this.#isWaiting = isStartPassedOnce && at >= gun + MINUTE && at < waveStart - EARLY_MS;
  }

  /**
   * Whether the participant crossed start and finish only while waiting for their wave. This is assumed if they return
   * to the start without passing a split in between.
   */
  #hasOnlyWaited(): boolean {
    const { before, start, crossing } = this.#best;
    return this.#isWaiting && before === start && crossing!.reading.at < this.#rules.waveStart;
  }

  /**
   * Removes the paths without the validated crossing. Only paths that have already reached a later entry at another
   * checkpoint remain. The validated crossing is out of order for these paths, but it counts anyway.
   */
  #dropRowsWithout(entries: readonly number[]) {
    const tokenOf = (entry: number) => this.#rules.entries[entry]?.checkpoint_token;
    const isLater = ({ row }: Path) =>
      row.entry > entries.at(-1)! && tokenOf(row.entry) !== tokenOf(entries[0]!);
    this.#paths = this.#paths.filter(isLater);
    this.#best = WORST_ROW;
    for (const { row } of this.#paths) if (isBetterRow(row, this.#best)) this.#best = row;
  }
}
