/*
 * Turns candidates that are already chosen and ordered into complete display rows for one podium.
 * `createPodiumRows` first derives times, positions and gaps as lists parallel to the candidates,
 * then `podiumRow` combines the entries at one index with the row's own fields. Time trials take
 * their gaps from `computeTimeTrialGaps`, other races from differences between ranking times.
 * Loosely typed input passes through small converters, so missing text becomes empty or a dash and
 * missing numbers become null.
 */
import { formatGapCompact, formatTimeTrialGap } from '../formats/gaps';
import type { RaceRankings } from '../generated/records';
import { getRaceOrderOverride, getScopeRankingPace, getScopeRankingTime } from './competitionRanking';
import type { PodiumSourceRow } from './podiums';
import { rankPathOfScope } from './rankingScopes';
import { getRankAtPath, placesOnPodium } from './resultRows';
import { computeTimeTrialGaps, type TimeTrialGaps } from './timeTrialGaps';

const NO_PACE = '—';

/**
 * These extra fields are `unknown`, so their values have to be converted or compared strictly
 * before they reach a typed output field. `fastestLap` is itself `unknown` in the output and is
 * passed on unconverted.
 */
type PodiumDetails = PodiumSourceRow &
  Partial<
    Record<
      | 'bib'
      | 'name'
      | 'lastname'
      | 'race_time_total_millis'
      | 'group_race_time_millis'
      | 'group_pace'
      | 'group_race_order_segment_name'
      | 'group_race_order_segment_token'
      | 'race_order_override_applied'
      | 'target_laps'
      | 'current_lap'
      | 'tt_average_pace'
      | 'fastest_lap_millis'
      | 'fastest_lap_no'
      | 'fastestLap',
      unknown
    >
  >;

export interface ScopePodiumRow {
  /**
   * The participant token, or a key built from scope, group and bib if there is no token.
   */
  id: string;
  participant_token: string | null | undefined;
  /** Position on this podium. Tied participants share a position. `rankings` contains the ranks in all scopes. */
  rank: number;
  name: string;
  lastname: string;
  full_name: string;
  gender: string;
  bib: string;
  /**
   * Holds the ranking time of the scope, so on a GROUP podium it can differ from the source row's
   * field of the same name.
   */
  race_time_millis: number | null;
  total_elapsed_time_millis: number | null;
  race_time_total_millis: number | null;
  pace: string;
  group_race_time_millis: number | null;
  group_pace: string | null;
  group_race_order_segment_name: string | null;
  group_race_order_segment_token: string | null;
  race_order_override_applied: boolean;
  /** The time that counts in this scope. The segment fields are set if the group has its own ranking segment. */
  ranking_race_time_millis: number | null;
  ranking_race_order_segment_name: string | null;
  ranking_race_order_segment_token: string | null;
  ranking_race_order_override_applied: boolean;
  participant_status: unknown;
  club: string;
  team: string;
  city: string;
  country: string;
  rankings: RaceRankings;
  age_group: string;
  group_id: string;
  /**
   * The gap fields are repeated below as `lapGapMillis` and `lapGapLaps`. Both pairs are filled
   * from the same values and must stay equal.
   */
  gap_millis: number | null;
  gap_laps: number | null;
  gap_display: string;
  completed_laps_count: number | null;
  target_laps: number | null;
  current_lap: number | null;
  lapGapMillis: number | null;
  lapGapLaps: number | null;
  lapIntervalMillis: number | null;
  lapIntervalLaps: number | null;
  tt_average_pace: string;
  fastest_lap_millis: number | null;
  fastest_lap_no: number | null;
  fastestLap: unknown;
}

/** The candidates must already be in podium order. */
export function createPodiumRows(
  candidates: readonly PodiumSourceRow[],
  scope: string,
  groupKey: unknown,
  isTimeTrial: boolean,
): ScopePodiumRow[] {
  // `times`, `places` and `gaps` are matched to the candidates by index. Filtering or sorting one
  // of these lists alone would give participants each other's values.
  const times = candidates.map((row) => rankingTimeOf(row, scope));
  // Positions come from the ranks in this scope and are counted within the podium: ranks 1 and 4
  // become positions 1 and 2.
  const places = placesOnPodium(candidates.map((row) => getRankAtPath(row, rankPathOfScope(scope))));
  // `keepOrder` keeps the podium order, which the caller has already settled.
  const timeTrialGaps = isTimeTrial ? computeTimeTrialGaps(candidates, { keepOrder: true }) : null;
  // The time-trial gaps are looked up by row object, so the lookup needs the same objects that
  // were passed in, not copies.
  const gaps = timeTrialGaps ? candidates.map((row) => timeTrialGaps.get(row)!) : gapsBetween(times);
  return candidates.map((row, index) => {
    // `||` also replaces an empty token. Without a token, group key or bib, the third CLUB row
    // gets "CLUB-overall-2". The index keeps such rows apart within one podium.
    const id =
      row.participant_token || [scope, groupKey ?? 'overall', (row as PodiumDetails).bib ?? index].join('-');
    const gap = gaps[index]!;
    // Only time trials can have a gap in laps. `gapsBetween` always sets laps to null, so the
    // compact format needs just the milliseconds.
    const gapText = isTimeTrial
      ? formatTimeTrialGap(gap.gapMillis, gap.gapLaps)
      : formatGapCompact(gap.gapMillis);
    return { ...podiumRow(row, scope, places[index]!, times[index]!, gap), id, gap_display: gapText };
  });
}

/**
 * Outside the GROUP scope, the first usable time wins, in the order listed. The comparison with
 * null matters: a time of 0 is accepted and does not fall through to the next field.
 */
function rankingTimeOf(row: PodiumDetails, scope: string): number | null {
  if (scope === 'GROUP') return getScopeRankingTime(row, scope) ?? null;
  const times = [row.race_time_millis, row.total_elapsed_time_millis, row.race_time_total_millis];
  return times.map(timeOrNull).find((time) => time !== null) ?? null;
}

/**
 * The gap is measured from the first non-zero time in the list, and the interval from the nearest
 * earlier row that has a time. Times of 600, null and 650 give gaps of 0, null and 50, and
 * intervals of null, null and 50.
 */
function gapsBetween(times: readonly (number | null)[]): TimeTrialGaps[] {
  const leaderTime = times.find(Boolean);
  let previousTime: number | null = null;
  return times.map((time) => {
    const gap = {
      gapMillis: time !== null && leaderTime ? time - leaderTime : null,
      gapLaps: null,
      intervalMillis: time !== null && previousTime !== null ? time - previousTime : null,
      intervalLaps: null,
    };
    // A row without a time leaves the previous time in place, so the next interval spans the
    // missing row.
    previousTime = time ?? previousTime;
    return gap;
  });
}

/**
 * Builds everything except `id` and `gap_display`, which the caller adds because they depend on
 * the index, the group key and the type of race.
 */
function podiumRow(
  row: PodiumDetails,
  scope: string,
  rank: number,
  rankingTime: number | null,
  gap: TimeTrialGaps,
): Omit<ScopePodiumRow, 'id' | 'gap_display'> {
  const override = getRaceOrderOverride(row);
  // A group's own segment counts only on that group's podium. On other podiums the ranking segment
  // fields stay empty, even if the row carries an override.
  const isOverridden = scope === 'GROUP' && override.applied;
  // `||` is needed here: outside the GROUP scope the first operand is false, and an empty pace
  // must also fall through to the dash.
  const pace = (scope === 'GROUP' && getScopeRankingPace(row, scope)) || textOrEmpty(row.pace) || NO_PACE;
  const name = textOrEmpty(row.name);
  const lastname = textOrEmpty(row.lastname);
  // The elapsed and total times fall back to the ranking time, so they are null only if that is
  // null too. Trimming the full name removes the space left by a missing first or last name.
  return {
    participant_token: row.participant_token,
    rank,
    name,
    lastname,
    full_name: `${name} ${lastname}`.trim(),
    gender: textOrEmpty(row.gender),
    bib: textOrEmpty(row.bib),
    race_time_millis: rankingTime,
    total_elapsed_time_millis: timeOrNull(row.total_elapsed_time_millis) ?? rankingTime,
    race_time_total_millis: timeOrNull(row.race_time_total_millis) ?? rankingTime,
    pace,
    group_race_time_millis: timeOrNull(row.group_race_time_millis),
    group_pace: textOrEmpty(row.group_pace) || null,
    group_race_order_segment_name: textOrEmpty(row.group_race_order_segment_name) || null,
    group_race_order_segment_token: textOrEmpty(row.group_race_order_segment_token) || null,
    race_order_override_applied: row.race_order_override_applied === true,
    ranking_race_time_millis: rankingTime,
    ranking_race_order_segment_name: isOverridden ? override.segmentName : null,
    ranking_race_order_segment_token: isOverridden ? override.segmentToken : null,
    ranking_race_order_override_applied: isOverridden,
    participant_status: row.participant_status,
    club: textOrEmpty(row.club),
    team: textOrEmpty(row.team),
    city: textOrEmpty(row.city),
    country: textOrEmpty(row.country),
    rankings: row.rankings ?? {},
    age_group: textOrEmpty(row.age_group),
    group_id: textOrEmpty(row.group_id),
    gap_millis: gap.gapMillis,
    gap_laps: gap.gapLaps,
    completed_laps_count: numberOrNull(row.completed_laps_count),
    target_laps: numberOrNull(row.target_laps),
    current_lap: numberOrNull(row.current_lap),
    lapGapMillis: gap.gapMillis,
    lapGapLaps: gap.gapLaps,
    lapIntervalMillis: gap.intervalMillis,
    lapIntervalLaps: gap.intervalLaps,
    tt_average_pace: textOrEmpty(row.tt_average_pace) || textOrEmpty(row.pace) || NO_PACE,
    fastest_lap_millis: numberOrNull(row.fastest_lap_millis),
    fastest_lap_no: numberOrNull(row.fastest_lap_no),
    fastestLap: row.fastestLap ?? null,
  };
}

/**
 * Only null and undefined become empty text. A bib of 0 is kept as "0".
 */
function textOrEmpty(value: unknown): string {
  return value == null ? '' : String(value);
}

/**
 * Numeric strings are not parsed: "5" gives null.
 */
function numberOrNull(value: unknown): number | null {
  return typeof value === 'number' ? value : null;
}

/**
 * Zero is a valid time. Negative numbers and NaN fail the comparison and give null.
 */
function timeOrNull(value: unknown): number | null {
  return typeof value === 'number' && value >= 0 ? value : null;
}
