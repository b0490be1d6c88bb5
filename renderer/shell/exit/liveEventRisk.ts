import type { EventConfig } from '../../data/AppConfigurationProvider';

interface RaceState {
  process_passings?: boolean | null;
}

/** Whether a published event is being timed or published automatically. Leaving the event would stop both. */
export function hasLiveEventRisk(event: EventConfig | null, races: readonly RaceState[]): boolean {
  if (event?.status !== 'PUBLISHED') return false;
  return isPublishedAutomatically(event) || isTiming(races);
}

/** Whether a race is being timed. Closing the application stops it, even if the event is not published. */
export function isTiming(races: readonly RaceState[]): boolean {
  return races.some((race) => race.process_passings === true);
}

function isPublishedAutomatically({ publication_auto_update: automatic }: EventConfig): boolean {
  if (automatic?.enabled !== true) return false;
  const { participants, results, progress } = automatic;
  return (participants ?? true) || (results ?? true) || (progress ?? false);
}
