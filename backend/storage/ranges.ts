import { DAY } from '../../renderer/domain/formats/calendar';
import { CFG } from '../../renderer/domain/rules/domainConstants';
import { Refusal } from '../refusals';

/*
 * The allowed ranges of numbers and times, by field name, for mutations, data from the cloud and archives. They are far
 * wider than any race needs, but all computed values can still be stored and sent.
 */

type Range = readonly [least: number, most: number];

export const MAX_LAPS = 5000;
/** The maximum length of a history in a record. The whole history is searched for each reading. */
export const MAX_HISTORY = 1000;
/**
 * The maximum number of participants who have worn the same chip. Each reading of the chip is compared with all of
 * them.
 */
export const MAX_WEARERS = 100;
const MONTH_MS = 31 * DAY;
const MONTH_SECONDS = MONTH_MS / 1000;

const LAP: Range = [0, CFG.LAP_FINISH];
const SECONDS: Range = [0, MONTH_SECONDS];
const SHIFT_SECONDS: Range = [-MONTH_SECONDS, MONTH_SECONDS];
const LENGTH: Range = [0, 100_000_000];
/** An age group without an upper limit has a very high maximum age. */
const AGE: Range = [0, 9999];
const MEMBERS: Range = [0, 1_000_000];

const RANGES = new Map<string, Range>(
  Object.entries({
    lap_id: LAP,
    lap_no: LAP,
    virtual_lap: LAP,
    lap_from: LAP,
    lap_to: LAP,
    target_laps: [0, MAX_LAPS],
    duration_limit_ms: [0, MONTH_MS],
    bounce_time: SECONDS,
    default_bounce_time: SECONDS,
    time_correction_seconds: SHIFT_SECONDS,
    time_difference: SHIFT_SECONDS,
    penalty_or_reward_time_seconds: SHIFT_SECONDS,
    seconds: SHIFT_SECONDS,
    distance: LENGTH,
    distance_meters: LENGTH,
    lap_length_meters: LENGTH,
    initial_section_distance_meters: LENGTH,
    latitude: [-90, 90],
    longitude: [-180, 180],
    yob: [0, 9999],
    min_age: AGE,
    max_age: AGE,
    minAge: AGE,
    maxAge: AGE,
    minimumMembers: MEMBERS,
    maximumMembers: MEMBERS,
    minFemaleMembers: MEMBERS,
    minMaleMembers: MEMBERS,
    bestOfCount: MEMBERS,
    minGenderPercentage: [0, 100],
    weight: [0, 1000],
    port: [0, 65_535],
  }),
);

/** For every number without its own range. Wide enough for a time in epoch milliseconds. */
const ANY_NUMBER: Range = [-1e14, 1e14];

/** Hours above 23 mean the following days. */
const TIME_OF_DAY = /^\s*(\d{1,2}(:\d{1,2}){0,2}(\.\d{1,3})?)?\s*$/;

/** Returns the reason for refusing the first value that is out of range, at any depth, or null. */
export function rangeProblem(value: unknown, name = ''): Refusal | null {
  if (typeof value === 'number') {
    const [least, most] = RANGES.get(name) ?? ANY_NUMBER;
    const isInRange = value >= least && value <= most;
    return isInRange ? null : new Refusal('The value of "{{name}}" is out of range.', name);
  }
  if (typeof value === 'string') {
    const isUnreadable = name === 'individual_start_time' && !TIME_OF_DAY.test(value);
    return isUnreadable ? new Refusal('The time "{{name}}" is not valid.', value.slice(0, 40)) : null;
  }
  if (typeof value !== 'object' || value === null) return null;

  const isList = Array.isArray(value);
  for (const key in value) {
    const problem = rangeProblem((value as Record<string, unknown>)[key], isList ? name : key);
    if (problem) return problem;
  }
  return null;
}

export function checkRanges(value: unknown): void {
  const problem = rangeProblem(value);
  if (problem) throw problem;
}
