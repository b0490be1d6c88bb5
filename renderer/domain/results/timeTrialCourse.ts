/*
 * Prepares lookups that give a time trial passing its checkpoint name, sector number and
 * configuration. The checkpoints of the event and the race are indexed by token once, and the
 * returned functions read these maps for each passing.
 */
import type { Checkpoint, Passing, Race, RaceCheckpoint } from '../generated/records';
import { toFiniteNumberOrNull } from '../rules/recordValues';
import type { EventForRace } from './builderPrimitives';
import type { TimeTrialLapInputs } from './timeTrialLaps';

export type TimeTrialCourse = Pick<
  TimeTrialLapInputs,
  'describeCheckpoint' | 'resolveSectorSeq' | 'checkpointConfig'
>;

type NamedRaceCheckpoint = RaceCheckpoint &
  Pick<Checkpoint, 'time_correction_seconds'> & { checkpoint_name?: string | null };

export function readTimeTrialCourse(event: EventForRace, race: Race): TimeTrialCourse {
  const eventCheckpoints = firstByToken(event.checkpoints ?? []);
  const raceCheckpoints: NamedRaceCheckpoint[] = race.checkpoints ?? [];
  const entries = firstByToken(raceCheckpoints);
  // Filtered before indexing, so an unnamed entry cannot hide a later one with the same token that
  // has a name.
  const names = firstByToken(raceCheckpoints.filter((checkpoint) => checkpoint.checkpoint_name));
  const sectors = firstByToken(
    raceCheckpoints.filter((checkpoint) => toFiniteNumberOrNull(checkpoint.sector_seq) !== null),
  );

  return {
    describeCheckpoint: ({ checkpoint_name, checkpoint_token: token }) =>
      checkpoint_name ||
      eventCheckpoints.get(token)?.name ||
      names.get(token)?.checkpoint_name ||
      token ||
      null,
    // The passing's own sector comes first. `??` keeps a sector 0, which `||` would discard.
    resolveSectorSeq: ({ sector_seq, checkpoint_token }) =>
      toFiniteNumberOrNull(sector_seq) ?? toFiniteNumberOrNull(sectors.get(checkpoint_token)?.sector_seq),
    checkpointConfig: ({ checkpoint_token }) =>
      eventCheckpoints.get(checkpoint_token) ?? entries.get(checkpoint_token) ?? null,
  };
}

function firstByToken<Entry extends { checkpoint_token?: Passing['checkpoint_token'] }>(
  checkpoints: readonly Entry[],
): Map<Passing['checkpoint_token'], Entry> {
  // A map keeps the last entry for a repeated key, so reversing the list makes the first
  // checkpoint win.
  return new Map(checkpoints.toReversed().map((checkpoint) => [checkpoint.checkpoint_token, checkpoint]));
}
