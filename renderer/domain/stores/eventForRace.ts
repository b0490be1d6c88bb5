/*
 * Combines an event with the details and segments of one race, and merges two records of the same
 * race. Both functions return new objects and leave their input unchanged.
 */
import type { EventConfiguration, Race, Segment } from '../generated/records';
import type { EventForRace } from '../results/builderPrimitives';

export function prepareEventForRace(
  event: EventConfiguration | null,
  raceToken: string | null,
  raceInfo: Race | null,
  segments: Segment[],
): EventForRace | null {
  if (!event) return null;
  const races = event.races ?? [];
  const isRace = (race: Race) => race.race_token === raceToken;
  // Checkpoints are set separately, because details with null checkpoints would otherwise hide
  // those of the event's race.
  const complete = (race: Race | null): Race => ({
    ...race,
    ...raceInfo,
    checkpoints: raceInfo?.checkpoints ?? race?.checkpoints ?? [],
  });

  // A race that the event doesn't list is added at the end.
  const isMissing = raceInfo !== null && !races.some(isRace);
  return {
    ...event,
    segments,
    races: [
      ...races.map((race) => (isRace(race) ? complete(race) : race)),
      ...(isMissing ? [complete(null)] : []),
    ],
  };
}

const RACE_STATE_FIELDS = ['checkered_virtual_lap', 'checkered_by', 'checkered_at_ts', 'pauses'] as const;
const RACE_SETTING_FIELDS = [
  'race_token',
  'target_laps',
  'start_timestamp',
  'process_passings',
  'duration_limit_ms',
  'cutoff_marks_finish',
  'timing_format',
] as const;

/** The state of the race comes from the stored record, because it is up to date. */
export function mergeRaceDetails(stored: Race | null, given: Race | null): Race | null {
  if (!stored && !given) return null;
  const merged: Record<string, unknown> = { ...stored, ...given };
  // Here a null in `given` falls back to the stored value, whereas in the spread above it would
  // win.
  for (const field of RACE_SETTING_FIELDS) merged[field] = given?.[field] ?? stored?.[field] ?? null;
  for (const field of RACE_STATE_FIELDS) {
    // A stored null counts too: with `checkered_at_ts: null` in `stored`, a time in `given` is
    // ignored.
    const isStored = stored !== null && field in stored;
    merged[field] = (isStored ? stored[field] : given?.[field]) ?? null;
  }
  return merged;
}
