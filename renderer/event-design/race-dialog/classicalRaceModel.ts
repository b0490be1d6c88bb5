/*
 * Rules for the draft of a classical race, as pure functions that return a new draft instead of
 * changing the given one. raceDraft builds the draft from a stored race, addEntry and removeEntry
 * change its checkpoint list, and toRaceInput turns it into the input for saving. Changes to the
 * list go through withEntries, which keeps the "last start time" policy in line with the
 * checkpoints. Callers should ask entryRefusal before addEntry, because addEntry itself refuses
 * nothing.
 */
import type { RaceFieldsFragment } from '../../data/generated/graphql';
import type { FormInput } from '../../domain/contracts/formInput';
import type { Checkpoint, NewRaceInput } from '../../domain/generated/records';
import { CFG, CHECKPOINT_TYPE, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import { startCheckpointReusedOnOtherLap } from '../../domain/rules/raceRecord';
import {
  basicInput,
  basicProblems,
  newEntry,
  NO_CHECKPOINT_PICKED,
  raceBasics,
  type RaceBasics,
  type RaceEntry,
  type RaceFormat,
} from './raceModel';

export interface StartPolicy {
  auto_create_missing_start: boolean;
  allow_finish_without_start: boolean;
  auto_select_last_start_time: boolean;
}

export type RaceDraft = RaceBasics & StartPolicy;

export type CheckpointRole = 'START' | 'INTERMEDIATE' | 'FINISH';

const CLASSICAL_DEFAULT_START_POLICY: Readonly<StartPolicy> = {
  auto_create_missing_start: true,
  allow_finish_without_start: true,
  auto_select_last_start_time: false,
};

/**
 * One shared object: raceDraft(null) returns this instance and not a copy, so it must not be
 * modified.
 */
export const newRaceDraft: Readonly<RaceDraft> = { ...raceBasics(null), ...CLASSICAL_DEFAULT_START_POLICY };

export function raceDraft(race: RaceFieldsFragment | null): RaceDraft {
  if (!race) return newRaceDraft;
  // A policy that is stored as null or is absent counts as on, while a stored false is kept.
  const draft = {
    ...raceBasics(race),
    auto_create_missing_start: race.auto_create_missing_start ?? true,
    allow_finish_without_start: race.allow_finish_without_start ?? true,
    auto_select_last_start_time: race.start_creation_mode === 'AUTO_SELECT_LAST_START_TIME',
  };
  // Applies the reuse rule to stored races too, so a draft does not start with a policy that its
  // checkpoints rule out.
  return withEntries(draft, draft.entries);
}

/** Turns off the policy "last start time" if participants pass the START checkpoint again later in the race. */
function withEntries(draft: RaceDraft, entries: readonly RaceEntry[]): RaceDraft {
  // This can only turn the policy off. Removing the repeated pass later does not turn it on again.
  const auto_select_last_start_time =
    draft.auto_select_last_start_time && !startCheckpointReusedOnOtherLap(entries);
  return { ...draft, entries, auto_select_last_start_time };
}

/** Returns the reason why the checkpoint cannot be added in this role, or an empty string if it can be added. */
export function entryRefusal(
  entries: readonly RaceEntry[],
  checkpoint: Checkpoint | undefined,
  role: CheckpointRole,
): string {
  const has = (type: string) => entries.some((entry) => entry.checkpoint_type === type);
  // The order of the checks decides which reason is given. With S and F in the list, another START
  // is told that there can be only one, not that the list is closed.
  if (!checkpoint) return NO_CHECKPOINT_PICKED;
  if (role === 'START' && has('START')) return 'You can only have one START checkpoint in the race';
  // This also holds after the START was removed: it can be added again only once the list is
  // empty.
  if (role === 'START' && entries.length > 0) return 'The START checkpoint must be added first';
  if (has('FINISH')) return 'No more checkpoints can be added once FINISH is added';
  return '';
}

export function addEntry(draft: RaceDraft, checkpoint: Checkpoint, role: CheckpointRole): RaceDraft {
  const entry = {
    ...newEntry(checkpoint, role),
    lap_id: nextLap(draft.entries, checkpoint.checkpoint_token, role),
  };
  return withEntries(draft, [...draft.entries, entry]);
}

/**
 * The remaining entries keep their lap numbers. An unknown id removes nothing.
 */
export function removeEntry(draft: RaceDraft, id: number): RaceDraft {
  return withEntries(
    draft,
    draft.entries.filter((entry) => entry.id !== id),
  );
}

/** Checkpoint and lap number together identify a pass, so lap numbers that the checkpoint already has are skipped. */
function nextLap(entries: readonly RaceEntry[], checkpointToken: string, role: CheckpointRole): number {
  if (role === 'START') return CFG.LAP_START;
  if (role === 'FINISH') return CFG.LAP_FINISH;

  const taken = entries.filter((entry) => entry.checkpoint_token === checkpointToken).map((e) => e.lap_id);
  // The position after the entries that are not START: with a0, b1 and b2 in the list, the next
  // lap is 2 + 1 = 3.
  let lap = entries.filter((entry) => entry.checkpoint_type !== CHECKPOINT_TYPE.START).length + 1;
  // Needed after a removal, when the count falls behind the numbers in use: with b2 and c3,
  // another c starts at 3 and gets 4.
  while (taken.includes(lap)) lap += 1;
  return lap;
}

export interface PolicySwitch {
  policy: keyof StartPolicy;
  label: string;
  disabled: boolean;
  tooltip: string;
}

export function startPolicySwitches(draft: RaceDraft): PolicySwitch[] {
  const hasStart = draft.entries.some((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.START);
  const policySwitch = (policy: keyof StartPolicy, label: string, effect: string, obstacle = '') => {
    // A missing START outranks the policy's own obstacle, because none of the policies applies
    // without one. An empty text means that the switch is enabled, and the tooltip then describes
    // its effect.
    const missing = hasStart ? obstacle : 'Requires a START checkpoint.';
    return { policy, label, disabled: missing !== '', tooltip: missing || effect };
  };
  return [
    policySwitch(
      'auto_create_missing_start',
      'Auto-create lap 0',
      'If lap 0 is missing, synthesize it automatically.',
    ),
    policySwitch(
      'allow_finish_without_start',
      'Allow finish w/o start',
      'Allow FINISH/CPs even if lap 0 is missing.',
      draft.auto_create_missing_start ? 'Disabled because lap 0 is auto-created.' : '',
    ),
    policySwitch(
      'auto_select_last_start_time',
      'Auto-select last start time',
      'Validate only the latest START passing (lap 0) per participant.',
      startCheckpointReusedOnOtherLap(draft.entries)
        ? 'Disabled because the START checkpoint is also assigned to another lap in this race.'
        : '',
    ),
  ];
}

export const raceProblems = (draft: RaceDraft) => basicProblems(draft, 15);

/**
 * Gathers the rules under the names of RaceFormat, so that code written for that type can handle
 * classical drafts.
 */
export const CLASSICAL_FORMAT: RaceFormat<RaceDraft, CheckpointRole> = {
  draftOf: raceDraft,
  firstRole: 'START',
  entryRefusal,
  addEntry,
  removeEntry,
  problems: raceProblems,
};

/**
 * The problems from raceProblems concern the name and the sport, so a missing FINISH has to be
 * asked for here.
 */
export function hasFinish({ entries }: RaceDraft): boolean {
  return entries.some((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.FINISH);
}

type OnlyInLapsRaces =
  | 'allow_first_loop_as_start'
  | 'target_laps'
  | 'duration_limit_ms'
  | 'cutoff_enforced'
  | 'cutoff_policy'
  | 'cutoff_marks_finish'
  | 'fixed_laps_checkered_on_winner'
  | 'lap_length_meters'
  | 'initial_finish_crossing'
  | 'initial_section_distance_meters';

export function toRaceInput(draft: RaceDraft): FormInput<NewRaceInput, OnlyInLapsRaces> {
  // Checked again because the flag can be set in a draft without going through withEntries. With
  // START and FINISH both at a, RACE_START_TIME is sent even if the flag is on.
  const selectsLastStart =
    draft.auto_select_last_start_time && !startCheckpointReusedOnOtherLap(draft.entries);
  return {
    ...basicInput(draft),
    timing_format: RACE_TIMING_FORMAT.CLASSICAL,
    auto_create_missing_start: draft.auto_create_missing_start,
    allow_finish_without_start: draft.allow_finish_without_start,
    start_creation_mode: selectsLastStart ? 'AUTO_SELECT_LAST_START_TIME' : 'RACE_START_TIME',
  };
}
