import type { EventConfig } from '../../data/AppConfigurationProvider';

interface RaceState {
  process_passings?: boolean | null;
}

/** A published event is still being timed or published: leaving would stop that. */
export function hasLiveEventRisk(event: EventConfig | null, races: readonly RaceState[]): boolean {
  if (event?.status !== 'PUBLISHED') return false;
  return publishesByItself(event) || isTiming(races);
}

/** Closing the application stops it, whatever the event's status. */
export function isTiming(races: readonly RaceState[]): boolean {
  return races.some((race) => race.process_passings === true);
}

function publishesByItself({ publication_auto_update: automatic }: EventConfig): boolean {
  if (automatic?.enabled !== true) return false;
  const { participants, results, progress } = automatic;
  return (participants ?? true) || (results ?? true) || (progress ?? false);
}
