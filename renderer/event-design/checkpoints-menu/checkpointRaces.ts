import type { CheckpointRaceAssignation } from '../../domain/generated/records';

export interface CheckpointRace extends CheckpointRaceAssignation {
  /** The types of the race's passes of the checkpoint, in their order. */
  passTypes: readonly string[];
}

/** One line for each race that uses a checkpoint, with what its last pass says. */
export function racesOfCheckpoint(passes: readonly CheckpointRaceAssignation[]): CheckpointRace[] {
  const races = new Map<unknown, CheckpointRace>();
  for (const pass of passes) {
    const passTypes = [...(races.get(pass.race_token)?.passTypes ?? []), pass.checkpoint_type ?? ''];
    races.set(pass.race_token, { ...pass, passTypes });
  }
  return [...races.values()];
}
