import type { RaceFieldsFragment } from '../../data/generated/graphql';
import type { Checkpoint, RaceCheckpoint } from '../../domain/generated/records';
import { toRaceCheckpointInput } from '../../domain/rules/raceRecord';

/** The `id` identifies the row while the dialog is open, and is never stored. */
export interface RaceEntry extends RaceCheckpoint {
  id: number;
  name: string;
}

/** The form fields that classical races and laps races share. */
export interface RaceBasics {
  name: string;
  aliases: string;
  type: string | null;
  entries: readonly RaceEntry[];
}

/** The error message of each field. The message of a valid field is empty. */
export type Problems<Draft> = Partial<Record<keyof Draft, string>>;

/** The rules that differ between classical races and laps races. */
export interface RaceFormat<Draft extends RaceBasics, Role extends string> {
  draftOf: (race: RaceFieldsFragment | null) => Draft;
  firstRole: Role;
  /** Returns the reason why the checkpoint cannot be added in this role, or an empty string if it can be added. */
  entryRefusal: (entries: readonly RaceEntry[], checkpoint: Checkpoint | undefined, role: Role) => string;
  addEntry: (draft: Draft, checkpoint: Checkpoint, role: Role) => Draft;
  removeEntry: (draft: Draft, id: number) => Draft;
  problems: (draft: Draft) => Problems<Draft>;
}

export const NO_CHECKPOINT_PICKED = 'You have to select one checkpoint from the list';

export function raceBasics(race: RaceFieldsFragment | null): RaceBasics {
  return {
    name: race?.name ?? '',
    aliases: race?.aliases ?? '',
    type: race?.type ?? null,
    entries: (race?.checkpoints ?? []).map((entry) => ({ name: '', ...entry, id: Math.random() })),
  };
}

export function newEntry({ checkpoint_token, name }: Checkpoint, role: string): RaceEntry {
  return {
    id: Math.random(),
    name: name ?? '',
    checkpoint_token,
    checkpoint_type: role,
    multiple_laps: 'ONE_TO_X_LAPS',
  };
}

/** Updates the entries with the current names of their checkpoints. */
export function namedEntries(
  entries: readonly RaceEntry[],
  checkpoints: readonly Checkpoint[],
): readonly RaceEntry[] {
  const names = new Map(checkpoints.map((checkpoint) => [checkpoint.checkpoint_token, checkpoint.name]));
  return entries.map((entry) => ({ ...entry, name: names.get(entry.checkpoint_token ?? '') ?? entry.name }));
}

export function basicProblems({ name, type }: RaceBasics, maxNameLength: 15 | 20) {
  return { name: nameProblem(name, maxNameLength), type: type ? '' : 'A sport type is required' };
}

function nameProblem(name: string, maxLength: number): string {
  if (!name.trim()) return 'A name for the race is required';
  if (name.length < 3) return 'Race name must have at least 3 letters';
  return name.length > maxLength ? `Race name cannot exceed ${maxLength} letters` : '';
}

export function basicInput({ name, aliases, type, entries }: RaceBasics) {
  const checkpoints = entries.map(toRaceCheckpointInput);
  return { name, aliases, type, race_duration: null, checkpoints, start_mode: 'INDIVIDUAL' };
}
