/*
 * Reads, compares and groups result rows whose fields may be missing, null or numeric strings.
 * Status helpers reduce spellings to one key, which decides whether a time counts and whether laps
 * count towards the leader. Rank helpers read a dotted path from a row, treat anything that is not
 * a positive number as unranked, and feed the podium and sorting functions. Apart from a cache of
 * split paths, the functions keep no state, and they leave the rows they are given unchanged.
 */
import type { Group, Participant, Passing, Race } from '../generated/records';
import { PARTICIPANT_STATUS } from '../rules/domainConstants';
import { normalizeEnumToken } from '../rules/recordValues';
import { OUT_OF_RACE_STATUSES } from '../rules/statuses';

/**
 * These fields are compared in `overlayParticipantStatusFields` and copied by `statusDetailsOf`. A
 * new field must be added in both places, or a difference would be noticed on each call without
 * being copied.
 */
const STATUS_DETAIL_FIELDS = [
  'status_reason',
  'penalty_or_reward_time_seconds',
  'penalty_or_reward_reason',
] as const;

/**
 * The statuses of participants who are out of the race: the short values, and the long names that judges' apps send.
 */
const OUT_OF_RACE_KEYS: ReadonlySet<string> = new Set(
  Object.entries(PARTICIPANT_STATUS)
    .filter(([, status]) => OUT_OF_RACE_STATUSES.some((known) => known === status))
    .flat(),
);

interface StatusFields {
  participant_status?: unknown;
  status?: unknown;
}

export interface FinishFields extends StatusFields {
  race_time_millis?: unknown;
  total_elapsed_time_millis?: unknown;
  net_time_millis?: unknown;
  group_race_time_millis?: unknown;
}

interface ProgressFields extends StatusFields {
  progress_lap?: unknown;
  current_lap?: unknown;
  virtual_lap?: unknown;
  completed_laps_count?: unknown;
  laps?: readonly { lap_no?: unknown }[] | null;
}

/** Bibs that are not numbers come last. All lists use this order for tied rows. */
export function byBib(a: { bib?: unknown }, b: { bib?: unknown }): number {
  if (a.bib === b.bib) return 0;
  // The fallback to NaN matters because `Number('')` and `Number(null)` are 0, which would put
  // missing bibs first.
  const first = Number(a.bib || NaN);
  const second = Number(b.bib || NaN);
  if (first < second || (!Number.isNaN(first) && Number.isNaN(second))) return -1;
  if (first > second || (Number.isNaN(first) && !Number.isNaN(second))) return 1;
  // Reached when both bibs are text or have the same numeric value. For example, '07' comes before
  // '7', and 'A1' before 'B1'.
  return String(a.bib ?? '') < String(b.bib ?? '') ? -1 : 1;
}

export function normalizeStatusKey(status: unknown): string | null {
  return status ? String(status).trim().toUpperCase() : null;
}

export function isFinishStatus(status: unknown): boolean {
  return normalizeStatusKey(status) === 'FINISH';
}

/** Accepts every spelling that forms and records use. */
export function isOutOfRaceStatus(status: unknown): boolean {
  return OUT_OF_RACE_KEYS.has(normalizeEnumToken(status));
}

/**
 * An empty participant status falls through to `status`, because the choice uses `||`.
 */
export function statusKeyOf(row: StatusFields): string | null {
  return normalizeStatusKey(row.participant_status || row.status);
}

/** Returns null for participants who have not finished, because only their status is shown. */
export function resultTimeOf(row: FinishFields | null | undefined): number | null {
  if (!row || statusKeyOf(row) !== 'FINISH') return null;
  // Takes the first positive time in this order, so a race time of 0 gives way to a total elapsed
  // time of 3,600,000.
  const time = [row.race_time_millis, row.total_elapsed_time_millis, row.net_time_millis].find(isPositive);
  return time === undefined ? null : Number(time);
}

/** Accepts finishers who only have a time over their group's own ranking segment. */
export function isFinisherWithTime(row: FinishFields | null | undefined): boolean {
  return (
    resultTimeOf(row) !== null ||
    (isFinishStatus(row?.participant_status) && isPositive(row?.group_race_time_millis))
  );
}

/** Copies only rows whose status details have changed. */
export function overlayParticipantStatusFields<Row extends object>(
  rows: Row[] | null | undefined,
  participantsByToken: ReadonlyMap<string, Participant> | null | undefined,
): Row[] {
  if (!Array.isArray(rows) || rows.length === 0) return [];
  // Without participants the same array is returned, so callers can compare by identity.
  if (!participantsByToken?.size) return rows;

  return rows.map((row) => {
    const { participant_token, participantToken } = row as Record<string, unknown>;
    // Rows may carry the token under either spelling.
    const token = participant_token ?? participantToken;
    const participant = token == null ? undefined : participantsByToken.get(String(token));
    if (!participant) return row;

    const current = row as Record<string, unknown>;
    // The comparison is strict, so a row that lacks a field differs from null and is copied once.
    // The copy holds explicit nulls and agrees from then on.
    const agrees = STATUS_DETAIL_FIELDS.every((field) => current[field] === (participant[field] ?? null));
    return agrees ? row : { ...row, ...statusDetailsOf(participant) };
  });
}

function statusDetailsOf(participant: StatusDetails) {
  return {
    status_reason: participant.status_reason ?? null,
    penalty_or_reward_time_seconds: participant.penalty_or_reward_time_seconds ?? null,
    penalty_or_reward_reason: participant.penalty_or_reward_reason ?? null,
  };
}

type StatusDetails = Pick<Participant, (typeof STATUS_DETAIL_FIELDS)[number]>;
type PassingWithDetails = Passing & StatusDetails;

/**
 * Participants come out in the order of their first passings. Later passings of the same token are
 * ignored, so the order of the input decides which details are used.
 */
export function projectParticipantsFromPassings(
  passings: readonly Passing[] | null | undefined,
): Participant[] {
  if (!Array.isArray(passings)) return [];
  const participants = new Map<string, Participant>();
  for (const passing of passings as PassingWithDetails[]) {
    const token = passing?.participant_token;
    if (!token || participants.has(token)) continue;
    participants.set(token, participantOfPassing(passing));
  }
  return [...participants.values()];
}

function participantOfPassing(passing: PassingWithDetails): Participant {
  // Both status fields of the participant receive this value, so readers of either one see the
  // same status.
  const status = passing.participant_status ?? passing.status ?? null;
  return {
    participant_token: passing.participant_token,
    bib: passing.bib ?? null,
    chip: passing.chip ?? null,
    name: passing.name ?? null,
    lastname: passing.lastname ?? null,
    gender: passing.gender ?? null,
    age_group: passing.age_group ?? null,
    group_id: passing.group_id ?? null,
    participant_status: status,
    status,
    custom_fields: (passing.custom_fields ?? null) as Participant['custom_fields'],
    individual_start_time: passing.individual_start_time ?? null,
    ...statusDetailsOf(passing),
  };
}

/**
 * Gives 0 if there are no rows or if everybody is out of the race.
 */
export function getLeaderLaps(rows: readonly ProgressFields[] | null | undefined): number {
  if (!Array.isArray(rows)) return 0;
  const running = (rows as ProgressFields[]).filter(
    (row) => !isOutOfRaceStatus(row.participant_status || row.status),
  );
  return running.reduce((most, row) => Math.max(most, progressLapsOf(row)), 0);
}

/** Returns the highest lap that a participant has reached, even if they have not completed it. */
export function progressLapsOf(row: ProgressFields): number {
  const counts = [row.progress_lap, row.current_lap, row.virtual_lap, row.completed_laps_count];
  const laps = (row.laps ?? []).map((lap) => lap.lap_no);
  // Missing counts become NaN and must be filtered out, because a single NaN would make `Math.max`
  // return NaN. Starting from 0 also keeps negative values out of the result.
  return [...counts, ...laps]
    .map(Number)
    .filter(Number.isFinite)
    .reduce((a, b) => Math.max(a, b), 0);
}

/**
 * All three values must be present. The checks are against null, so a flag on lap 0 still counts.
 */
export function hasCheckeredFlag(race: Race | null | undefined): boolean {
  return (
    race != null &&
    race.checkered_virtual_lap != null &&
    race.checkered_by != null &&
    race.checkered_at_ts != null
  );
}

type RankPath = string;

export function getRankAtPath(row: unknown, path: RankPath | null | undefined): number | null {
  if (!row || !path) return null;
  let value: unknown = row;
  for (const step of stepsOf(path)) {
    // The type check must come before `in`, which throws on values that are not objects.
    if (typeof value !== 'object' || value === null || !(step in value)) return null;
    value = (value as Record<string, unknown>)[step];
  }
  // Ranks start at 1, so 0 and negative values mean unranked. The string '3' gives 3.
  return isPositive(value) ? Number(value) : null;
}

/** Cached, because podiums read the same path from every row. */
function stepsOf(path: RankPath): readonly string[] {
  const steps = knownSteps.get(path) ?? path.split('.');
  knownSteps.set(path, steps);
  return steps;
}

/**
 * Shared by all calls and never emptied. It holds one entry for each distinct path, so paths
 * should come from a small set.
 */
const knownSteps = new Map<RankPath, readonly string[]>();

/**
 * Accepts numeric strings. Null, text that is not a number, and infinite values give false.
 */
export function isPositive(value: unknown): boolean {
  const number = Number(value);
  return Number.isFinite(number) && number > 0;
}

/** Includes everybody who ties for the last place. */
export function topRowsByRank<Row extends object>(
  rows: readonly Row[],
  rankOf: (row: Row) => number | null,
  n: number,
): Row[] {
  // Written as a negation so that NaN is rejected too.
  if (!(n > 0)) return [];
  // Keeps only the best ranks in order, which is faster than sorting all rows.
  const best: number[] = [];
  for (const row of rows) {
    const rank = rankOf(row);
    // A rank equal to the last one kept cannot move the limit, so it is skipped here and its row
    // is picked up by the filter below. With n = 2, the ranks 3, 2, 1, 2 leave [3], then [2, 3],
    // then [1, 2].
    if (rank === null || (best.length >= n && rank >= best.at(-1)!)) continue;
    if (best.length >= n) best.pop();
    // Equal ranks are stored separately, so with n = 2 the ranks 1, 1, 2 leave [1, 1] and the row
    // with rank 2 is left out.
    const place = best.findIndex((other) => other > rank);
    best.splice(place === -1 ? best.length : place, 0, rank);
  }
  // If no row is ranked, the limit is below every rank and the result is empty.
  const last = best.at(-1) ?? -Infinity;
  // `rankOf` is called again here and while sorting, so it must return the same value each time.
  // The filter makes a new array, so the sort does not reorder the caller's rows.
  const top = rows.filter((row) => (rankOf(row) ?? Infinity) <= last);
  return top.sort((a, b) => rankOf(a)! - rankOf(b)! || byBib(a, b));
}

/**
 * Returns positions on the podium. Places of excluded winners are filled by the next participants, and tied
 * participants share a position.
 */
export function placesOnPodium(ranks: readonly (number | null)[]): number[] {
  // The ranks must be in podium order. For [2, 2, 5] the first matches are at 0, 0 and 2, which
  // gives positions 1, 1 and 3.
  return ranks.map((rank) => ranks.indexOf(rank) + 1);
}

/** Equal entries share a position, and unranked entries have no position. */
export function placesInOrder<Entry>(
  ordered: readonly Entry[],
  isRanked: (entry: Entry) => boolean,
  compare: (a: Entry, b: Entry) => number,
): (number | null)[] {
  // Counts ranked entries only, so an unranked entry in between does not use up a place.
  let count = 0;
  let last: { entry: Entry; place: number } | null = null;
  return ordered.map((entry) => {
    if (!isRanked(entry)) return null;
    count += 1;
    // `last` stays at the first entry of a tie, while the count goes on. Times of 20, 20 and 31
    // get places 1, 1 and 3.
    if (!last || compare(last.entry, entry) !== 0) last = { entry, place: count };
    return last.place;
  });
}

/** Unranked rows come last, sorted by race time. */
export function compareByRankPath(a: unknown, b: unknown, path: RankPath): number {
  const [rankA, rankB] = [getRankAtPath(a, path), getRankAtPath(b, path)];
  if (rankA !== null && rankB !== null) return rankA - rankB;
  if (rankA !== null || rankB !== null) return rankA === null ? 1 : -1;
  return compareNumbers(raceTimeOrLast(a), raceTimeOrLast(b));
}

function raceTimeOrLast(row: unknown): number {
  const time = (row as { race_time_millis?: unknown } | null | undefined)?.race_time_millis;
  // Converting null would give 0 and put rows without a time first.
  return time == null ? Infinity : Number(time);
}

/** Unlike a subtraction, this also works with infinite values. */
export function compareNumbers(a: number, b: number): number {
  // Two infinite values must compare as equal here, because subtracting them would give NaN.
  if (a === b) return 0;
  return a < b ? -1 : 1;
}

/**
 * Groups appear in the order of their first row. Keys are not converted, so 1 and '1' form
 * separate groups. Rows without the field share the group null, as do all rows if no key is given.
 */
export function groupRowsByKey<Row>(
  rows: readonly Row[] | null | undefined,
  key: string | ((row: Row) => unknown) | null | undefined,
): Map<unknown, Row[]> {
  const groups = new Map<unknown, Row[]>();
  for (const row of rows ?? []) {
    const value = typeof key === 'function' ? key(row) : fieldOf(row, key);
    const group = groups.get(value);
    if (group) group.push(row);
    else groups.set(value, [row]);
  }
  return groups;
}

function fieldOf(row: unknown, name: string | null | undefined): unknown {
  return row && name ? ((row as Record<string, unknown>)[name] ?? null) : null;
}

export function sanitizeConsumerName(value: unknown): string {
  const name = String(value ?? '')
    .trim()
    .replace(/[^A-Za-z0-9:_-]+/g, '_');
  return name.slice(0, 96) || 'unknown';
}

/** Returns true if the event defines which groups are rankable, or if rows have several groups. */
export function hasMultiGroupRankingData(
  rows: readonly { group_ids?: unknown }[] | null | undefined,
  groups: GroupSource,
): boolean {
  // The presence of the setting counts, not its value, so `false` also returns true here.
  if (groupsOf(groups).some((group) => typeof group.is_rankable === 'boolean')) return true;
  return (rows ?? []).some((row) => row?.group_ids != null);
}

export type GroupSource = readonly Group[] | { groups?: readonly Group[] | null } | null | undefined;

/**
 * Takes a list of groups or an object that holds one. Anything else, such as an event without
 * groups, gives an empty list.
 */
export function groupsOf(source: GroupSource): readonly Group[] {
  const groups = source && 'groups' in source ? source.groups : source;
  return Array.isArray(groups) ? (groups as readonly Group[]) : [];
}
