import { parseTolerantDate } from '../formats/parseTolerantDate';
import type {
  Race,
  RaceCheckpoint,
  RaceCheckpointInput,
  RaceCheckpointPlacementInput,
} from '../generated/records';
import { CFG } from './domainConstants';
import { normalizeEnumToken } from './recordValues';

function normalizeCheckpointPlacement(placement: unknown): RaceCheckpointPlacementInput | null {
  if (typeof placement !== 'object' || placement === null) return null;
  const known = placement as RaceCheckpointPlacementInput;
  const normalized = {
    route_point_index: known.route_point_index ?? null,
    course_distance_meters: known.course_distance_meters ?? null,
    snapped_latitude: known.snapped_latitude ?? null,
    snapped_longitude: known.snapped_longitude ?? null,
    placed_at: known.placed_at ?? null,
  };
  return Object.values(normalized).some((value) => value !== null) ? normalized : null;
}

interface EditedCheckpoint extends RaceCheckpoint {
  id?: unknown;
  name?: unknown;
  __typename?: unknown;
}

/** Removes the fields that the editor and the page's cache add. */
export function toRaceCheckpointInput(entry: EditedCheckpoint): RaceCheckpointInput {
  const { id: _id, name: _name, __typename: _type, placement, ...sent } = entry;
  return { ...sent, placement: normalizeCheckpointPlacement(placement) };
}

/**
 * Whether the start checkpoint is also used on a later lap. If so, a participant's last reading at this checkpoint is
 * not their start time.
 */
export function startCheckpointReusedOnOtherLap(
  entries: readonly RaceCheckpoint[] | null | undefined,
): boolean {
  if (!entries) return false;
  const isStart = (entry: RaceCheckpoint) => entry.lap_id === CFG.LAP_START;
  const startTokens = new Set(entries.filter(isStart).map((entry) => String(entry.checkpoint_token)));
  return entries.some((entry) => !isStart(entry) && startTokens.has(String(entry.checkpoint_token)));
}

export function isRaceStarted(startTimestamp: unknown, now: number): boolean | null {
  const start = startTimestamp ? parseTolerantDate(startTimestamp) : null;
  return start && start.getTime() <= now;
}

/** Returns a translation key. */
export function raceStateText({ process_passings, start_timestamp }: Partial<Race>): string {
  if (!process_passings) return 'Race is closed';
  const hasStart = Boolean(start_timestamp) && parseTolerantDate(start_timestamp) !== null;
  return hasStart ? 'Race is open and processing passings' : 'Race start time is not set';
}

/** Whether the list entry is a single race, not the "all races" entry. */
export function isSpecificRace({ race_token }: Pick<Race, 'race_token'>): boolean {
  return Boolean(race_token) && race_token?.toLowerCase() !== 'all';
}

export function isClassicalRace(race: Pick<Race, 'race_token' | 'timing_format'>): boolean {
  return isSpecificRace(race) && normalizeEnumToken(race.timing_format) === 'CLASSICAL';
}
