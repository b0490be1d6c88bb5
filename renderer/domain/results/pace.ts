import type { Race, Segment } from '../generated/records';
import { SEGMENT_DISCIPLINE, SEGMENT_UNITS } from '../rules/domainConstants';

const SEGMENT_DISCIPLINE_BY_RACE_TYPE: Readonly<Record<string, string>> = {
  RUN: SEGMENT_DISCIPLINE.RUNNING,
  TRAIL_RUN: SEGMENT_DISCIPLINE.RUNNING,
  ULTRA_RUN: SEGMENT_DISCIPLINE.RUNNING,
  VIRTUAL_RACE: SEGMENT_DISCIPLINE.RUNNING,
  OBSTACLE_COURSE: SEGMENT_DISCIPLINE.RUNNING,
  ADVENTURE_RACE: SEGMENT_DISCIPLINE.RUNNING,
  MUD_RACE: SEGMENT_DISCIPLINE.RUNNING,
  TRIATHLON: SEGMENT_DISCIPLINE.RUNNING,
  DUATHLON: SEGMENT_DISCIPLINE.RUNNING,
  SWIM_RUN: SEGMENT_DISCIPLINE.RUNNING,
  SWIM_BIKE: SEGMENT_DISCIPLINE.RUNNING,
  WALK_ONLY: SEGMENT_DISCIPLINE.WALKING,
  WHEELCHAIR_RACE: SEGMENT_DISCIPLINE.WHEELCHAIR,
  BIKE: SEGMENT_DISCIPLINE.CYCLING,
  BIKE_RIDE: SEGMENT_DISCIPLINE.CYCLING,
  MOUNTAIN_BIKE: SEGMENT_DISCIPLINE.CYCLING,
  MOTOR_SPORT: SEGMENT_DISCIPLINE.MOTOR_SPORT,
  OPEN_WATERS: SEGMENT_DISCIPLINE.SWIMMING,
};

function disciplineForRaceType(raceType: Race['type']): string | null {
  return SEGMENT_DISCIPLINE_BY_RACE_TYPE[String(raceType ?? '').toUpperCase()] ?? null;
}

export function segmentDistanceMeters(distance: Segment['distance'], units: Segment['units']): number {
  const value = Number(distance ?? 0);
  return units === SEGMENT_UNITS.KILOMETERS ? value * 1000 : value;
}

/** Seconds are rounded down, except in the last 5 ms before the next full second. */
export function formatPaceMinutes(millisPerUnit: number): string | null {
  const seconds = wholePaceSeconds(millisPerUnit);
  return seconds === null ? null : minutesText(seconds);
}

function wholePaceSeconds(millisPerUnit: number): number | null {
  if (!Number.isFinite(millisPerUnit) || millisPerUnit <= 0) return null;
  return Math.floor((Math.round(millisPerUnit) + 5) / 1000);
}

function minutesText(seconds: number): string {
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}

/** Cached by full seconds, because the rows of a race have only a few hundred different paces. */
const knownPaces = { 'min/Km': new Map<number, string>(), 'min/100m': new Map<number, string>() };

function paceWithUnit(millisPerUnit: number, unit: keyof typeof knownPaces): string | null {
  const seconds = wholePaceSeconds(millisPerUnit);
  if (seconds === null) return null;
  const pace = knownPaces[unit].get(seconds) ?? `${minutesText(seconds)} ${unit}`;
  if (seconds < 3600) knownPaces[unit].set(seconds, pace);
  return pace;
}

export function formatSegmentPace(
  segment: Pick<Segment, 'distance' | 'units' | 'discipline'> | null | undefined,
  millis: number | null | undefined,
): string | null {
  if (!segment || millis == null || !(millis > 0)) return null;
  const meters = segmentDistanceMeters(segment.distance, segment.units);
  if (!(meters > 0)) return null;

  switch (segment.discipline) {
    case SEGMENT_DISCIPLINE.RUNNING:
    case SEGMENT_DISCIPLINE.WALKING:
      return paceWithUnit((millis / meters) * 1000, 'min/Km');
    case SEGMENT_DISCIPLINE.SWIMMING:
      return paceWithUnit((millis / meters) * 100, 'min/100m');
    case SEGMENT_DISCIPLINE.CYCLING:
    case SEGMENT_DISCIPLINE.WHEELCHAIR:
    case SEGMENT_DISCIPLINE.MOTOR_SPORT:
      return `${Math.round((meters / millis) * 3600 * 100) / 100} Km/h`;
    default:
      return null;
  }
}

export function formatPaceForRaceType(
  raceType: Race['type'],
  distanceMeters: number | null | undefined,
  millis: number | null | undefined,
): string | null {
  const discipline = disciplineForRaceType(raceType);
  if (!discipline || !Number.isFinite(distanceMeters)) return null;
  return formatSegmentPace({ discipline, distance: distanceMeters, units: 'METERS' }, millis);
}
