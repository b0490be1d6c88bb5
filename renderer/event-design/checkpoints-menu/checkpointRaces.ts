import type { CheckpointRaceAssignation } from '../../domain/generated/records';

export interface CheckpointRace extends CheckpointRaceAssignation {
  /** The checkpoint type for each time that the race passes the checkpoint, in order. */
  passTypes: readonly string[];
}

/** One entry for each race, with the lap in which the race last passes the checkpoint. */
export function racesOfCheckpoint(passes: readonly CheckpointRaceAssignation[]): CheckpointRace[] {
  const races = new Map<unknown, CheckpointRace>();
  for (const pass of passes) {
    const passTypes = [...(races.get(pass.race_token)?.passTypes ?? []), pass.checkpoint_type ?? ''];
    races.set(pass.race_token, { ...pass, passTypes });
  }
  return [...races.values()];
}
