/*
 * Determines the leading man and woman to show for a race in progress. `resolveGenderLeaders`
 * prefers leaders that were sent ready-made, cleaned by `normalizeLeader`, and otherwise has
 * `buildGenderLeader` search the visible rows. That search takes the first eligible row, so the
 * order of the rows decides who leads. The chosen row's latest checkpoint crossing and position
 * change then complete the leader. Input is treated as untyped JSON throughout, so values are
 * converted or given defaults before use.
 */
import { isRecord } from '../formats/isRecord';
import type { GenderMapping } from '../generated/records';
import { mapGenderValue } from '../rules/genderMapping';
import {
  normalizeEnumToken,
  timestampToMillis,
  toFiniteNumberOrNull,
  trimToNull,
} from '../rules/recordValues';
import { isRacingOrFinished } from '../rules/statuses';

/** Places gained since the previous checkpoint. "=" means no change, and null means unknown. */
export type PositionChange = number | '=' | null;

/**
 * Missing display text is a dash, while other missing values are null, so callers can tell them
 * from real ones.
 */
export interface RaceLeader {
  participantToken: string;
  bib: string;
  name: string;
  gender: string | null;
  status: string | null;
  checkpointLabel: string;
  checkpointTimestamp: string | null;
  raceTimeMillis: number | null;
  positionChange: PositionChange;
}

/** The types are loose, because the rows come from JSON. */
export type ProgressParticipantRow = Partial<
  Record<
    | 'participant_token'
    | 'participant_status'
    | 'status'
    | 'participantStatus'
    | 'bib'
    | 'name'
    | 'lastname'
    | 'gender'
    | 'position_change'
    | 'laps'
    | 'checkpoints'
    | 'current_race_time_millis'
    | 'race_time_millis'
    | 'total_elapsed_time_millis'
    | 'official_time_millis',
    unknown
  >
>;

export type CheckpointCrossing = Partial<
  Record<
    | 'checkpoint_token'
    | 'checkpoint_name'
    | 'lap_id'
    | 'checkpoint_rank'
    | 'checkpoint_time_millis'
    | 'timestamp',
    unknown
  >
>;

/**
 * A payload without a participant token is no leader at all. Other missing fields get defaults,
 * and the race time is converted because it may arrive as text; an empty string becomes null.
 */
export function normalizeLeader(payload: unknown): RaceLeader | null {
  if (!isRecord(payload) || !payload.participantToken) return null;
  const leader = payload as Partial<RaceLeader>;
  return {
    participantToken: String(payload.participantToken),
    bib: leader.bib ?? '—',
    name: leader.name ?? '—',
    gender: leader.gender ?? null,
    status: leader.status ?? null,
    checkpointLabel: leader.checkpointLabel ?? '—',
    checkpointTimestamp: leader.checkpointTimestamp ?? null,
    raceTimeMillis: toFiniteNumberOrNull(payload.raceTimeMillis),
    positionChange: leader.positionChange ?? null,
  };
}

/**
 * Returns the crossing with the highest race time. Ties are decided by the later timestamp, then the higher rank
 * number, then the later position in the list.
 */
export function findLatestCheckpointCrossing(row: ProgressParticipantRow): CheckpointCrossing | null {
  const crossings = (Array.isArray(row.checkpoints) ? row.checkpoints : []) as CheckpointCrossing[];
  // Crossings without a usable time are dropped before sorting. The optional chaining also lets
  // null entries in the list drop out here, so the lines below can read the crossing directly.
  const timed = crossings.flatMap((crossing, index) => {
    const time = toFiniteNumberOrNull(crossing?.checkpoint_time_millis);
    if (time === null || time < 0) return [];
    // Without a rank, the position in the list stands in for it, so unranked crossings with equal
    // times and timestamps keep their list order.
    const rank = toFiniteNumberOrNull(crossing.checkpoint_rank) ?? index;
    // The keys are listed from most to least important. The index comes last and is unique, so two
    // crossings never compare as equal.
    return [{ crossing, order: [time, timestampToMillis(crossing.timestamp), rank, index] }];
  });
  // The sort is ascending, so the latest crossing is at the end. An empty list gives null.
  return timed.sort((a, b) => compareLists(a.order, b.order)).at(-1)?.crossing ?? null;
}

/**
 * The first place where the lists differ decides: [9, 5, 0] comes after [9, 4, 7] because 5 is
 * greater than 4. Both lists must have the same length.
 */
function compareLists(a: readonly number[], b: readonly number[]): number {
  const index = a.findIndex((value, place) => value !== b[place]);
  return index === -1 ? 0 : a[index]! < b[index]! ? -1 : 1;
}

export function parsePositionChange(value: unknown): PositionChange {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (text === '=' || text === '0') return '=';
  // Only an optional sign and leading digits are read, so "4th" gives 4 and "+3" gives 3. A lone
  // "-" has no digits and gives null.
  const number = /^[+-]?\d+/.exec(text);
  return number ? Number(number[0]) : null;
}

/** If the row has no position change, returns that of the last completed lap for which it is known. */
export function positionChangeOfRow(row: ProgressParticipantRow): PositionChange {
  const laps = (Array.isArray(row.laps) ? row.laps : []) as ({
    lap_completed?: unknown;
    position_change?: unknown;
  } | null)[];
  // `filter` creates a new array, so `reverse` does not change the row's own laps. A lap counts as
  // completed unless `lap_completed` is exactly false, which includes laps without the field.
  const lapChanges = laps
    .filter((lap) => lap && lap.lap_completed !== false)
    .reverse()
    .map((lap) => parsePositionChange(lap!.position_change));
  // Comparing with null instead of testing for truthiness lets a numeric change of 0 count as
  // known.
  return [parsePositionChange(row.position_change), ...lapChanges].find((change) => change !== null) ?? null;
}

type LeaderGender = 'male' | 'female';

/** Returns null if the gender is unknown, or if the event's mapping uses the same word for both genders. */
function leaderGenderOf(mapping: GenderMapping | null | undefined, gender: unknown): LeaderGender | null {
  const { isMale, isFemale } = mapGenderValue(mapping, trimToNull(gender));
  // An ambiguous mapping ends here with null. Going on to the codes below could assign a gender
  // that the mapping does not settle.
  if (isMale || isFemale) return isMale && isFemale ? null : isMale ? 'male' : 'female';
  // The common codes are tried only if the mapping recognizes neither gender, so the event's own
  // words take precedence.
  const code = normalizeEnumToken(gender);
  if (code === 'M' || code === 'MALE') return 'male';
  return code === 'F' || code === 'FEMALE' ? 'female' : null;
}

/**
 * Returns the first row that fits and compares neither ranks nor times. The rows must therefore be
 * passed in with the leader of each gender ahead of the others.
 */
export function buildGenderLeader(
  rows: readonly ProgressParticipantRow[] | null | undefined,
  genderMapping: GenderMapping | null | undefined,
  targetGender: LeaderGender,
  { excludeParticipantTokens = [] }: { excludeParticipantTokens?: readonly unknown[] } = {},
): RaceLeader | null {
  // Tokens are trimmed on both sides of the comparison. An exclusion that trims to null has no
  // effect, because rows without a token are skipped anyway.
  const excluded = new Set(excludeParticipantTokens.map(trimToNull));
  for (const row of rows ?? []) {
    const participantToken = trimToNull(row.participant_token);
    // `||` makes an empty `participant_status` fall back to `status` as well.
    const status = normalizeEnumToken(row.participant_status || row.status);
    if (!participantToken || excluded.has(participantToken) || !isRacingOrFinished(status)) continue;
    if (leaderGenderOf(genderMapping, row.gender) !== targetGender) continue;
    const crossing = findLatestCheckpointCrossing(row);
    // A row without a timed crossing does not end the search; the next row of the same gender can
    // still become the leader.
    if (crossing) return leaderOfRow(row, participantToken, status, crossing);
  }
  return null;
}

function leaderOfRow(
  row: ProgressParticipantRow,
  participantToken: string,
  status: string,
  crossing: CheckpointCrossing,
): RaceLeader {
  const names = [trimToNull(row.name), trimToNull(row.lastname)].filter((name) => name !== null);
  const { current_race_time_millis, race_time_millis, total_elapsed_time_millis, official_time_millis } = row;
  // The order sets the priority: an official time wins over the current one, even if the current
  // one is higher.
  const times = [official_time_millis, current_race_time_millis, race_time_millis, total_elapsed_time_millis];
  // Zero is accepted, while negative and unreadable times are passed over. If no time is left, the
  // crossing's own time is used, which is already known to be non-negative.
  const raceTime = times.map(toFiniteNumberOrNull).find((time) => time !== null && time >= 0);
  return {
    participantToken,
    bib: trimToNull(row.bib) ?? '—',
    name: names.join(' ') || '—',
    gender: trimToNull(row.gender),
    status,
    checkpointLabel: trimToNull(crossing.checkpoint_name) ?? trimToNull(crossing.checkpoint_token) ?? '—',
    checkpointTimestamp: trimToNull(crossing.timestamp),
    raceTimeMillis: raceTime ?? toFiniteNumberOrNull(crossing.checkpoint_time_millis),
    positionChange: positionChangeOfRow(row),
  };
}

type LeaderPair = { male?: unknown; female?: unknown } | null | undefined;

/** Finds leaders that the backend did not send in the visible rows. */
export function resolveGenderLeaders({
  pageIsCurrent,
  pageLeaders,
  stateLeaders,
  rows,
  genderMapping,
}: {
  /** Whether the page's data is at least as recent as the live state. */
  pageIsCurrent?: boolean;
  pageLeaders?: LeaderPair;
  stateLeaders?: { maleLeader?: unknown; femaleLeader?: unknown } | null;
  rows: readonly ProgressParticipantRow[] | null | undefined;
  genderMapping: GenderMapping | null | undefined;
}): { male: RaceLeader | null; female: RaceLeader | null } {
  // If the page is current, the live leaders are ignored completely. Otherwise they come first,
  // and the page's leader fills in separately for each gender.
  const live = pageIsCurrent ? null : stateLeaders;
  // The payload is chosen before it is normalized, so a chosen leader without a token leads to the
  // search in the rows.
  const male =
    normalizeLeader(live?.maleLeader ?? pageLeaders?.male) ?? buildGenderLeader(rows, genderMapping, 'male');
  const female = normalizeLeader(live?.femaleLeader ?? pageLeaders?.female);
  // One participant must not lead both genders. If the same token was sent twice, the male leader
  // keeps it.
  if (female && female.participantToken !== male?.participantToken) return { male, female };
  // The male leader is excluded from the search so that it cannot return the same participant
  // again. Without a male leader, nobody is excluded.
  const excludeParticipantTokens = [male?.participantToken];
  return { male, female: buildGenderLeader(rows, genderMapping, 'female', { excludeParticipantTokens }) };
}
