import type { CheckpointRaceAssignation } from '../../domain/generated/records';

export interface CheckpointRace extends CheckpointRaceAssignation {
  /** The checkpoint type of each pass in this race, in order. */
  passTypes: readonly string[];
}

/** Returns one entry per race, with the lap of its last pass. */
export function racesOfCheckpoint(passes: readonly CheckpointRaceAssignation[]): CheckpointRace[] {
  const races = new Map<unknown, CheckpointRace>();
  for (const pass of passes) {
    const passTypes = [...(races.get(pass.race_token)?.passTypes ?? []), pass.checkpoint_type ?? ''];
    races.set(pass.race_token, { ...pass, passTypes });
  }
  return [...races.values()];
}
