/*
 * Converts a stored laps race into form state and the edited form back into the input for the
 * backend. Numbers stay text in between, so that incomplete typing can be kept and checked.
 * Entries are added and removed through functions that return a new draft and keep the sector
 * numbers consecutive. The conversion back does not validate: it turns unusable numbers into null,
 * so the caller has to check the problems and the lap gate before sending.
 */
import type { RaceFieldsFragment } from '../../data/generated/graphql';
import type { FormInput } from '../../domain/contracts/formInput';
import { MINUTE } from '../../domain/formats/calendar';
import type { Checkpoint, NewRaceInput, Race } from '../../domain/generated/records';
import { CHECKPOINT_TYPE, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import {
  basicInput,
  basicProblems,
  newEntry,
  NO_CHECKPOINT_PICKED,
  raceBasics,
  type Problems,
  type RaceBasics,
  type RaceEntry,
  type RaceFormat,
} from './raceModel';

export type LapsRole = 'SECTOR' | 'LAP_GATE';
export type Objective = 'TARGET_LAPS' | 'TARGET_MINUTES';

/** For new races. The dialog cannot change these policies, so an edited race keeps its stored values. */
const DEFAULT_START_POLICY = {
  auto_create_missing_start: false,
  allow_finish_without_start: true,
  allow_first_loop_as_start: false,
};

/** Contains numbers as the operator typed them. */
export interface LapsDraft extends RaceBasics {
  /**
   * Carried through the draft unchanged, so that the values read when the form was filled are the
   * ones sent on saving.
   */
  startPolicy: typeof DEFAULT_START_POLICY;
  lap_length_meters: string;
  objective_type: Objective;
  target_laps: string;
  duration_minutes: string;
  fixed_laps_checkered_on_winner: boolean;
  cutoff_enforced: boolean;
  cutoff_marks_finish: boolean;
  initial_finish_crossing: boolean;
  initial_section_distance_meters: string;
}

/**
 * Fills the form from a stored race, or with defaults if the race is null. A stored lap length of
 * 0 becomes an empty field, which counts as valid because the length is optional.
 */
function draftOf(race: RaceFieldsFragment | null): LapsDraft {
  const basics = raceBasics(race);
  const limit = race?.duration_limit_ms ?? 0;
  // A positive lap target takes precedence over a time limit: a race with 5 laps and a limit of
  // 600,000 ms opens as a laps race. A race with neither also opens with laps as its objective.
  const isTimed = !(Number(race?.target_laps) > 0) && limit > 0;
  // Falls back on null or undefined only, so a stored false is kept even where the default is
  // true.
  const policy = (name: keyof typeof DEFAULT_START_POLICY) => race?.[name] ?? DEFAULT_START_POLICY[name];
  // Undefined, as for a new race, switches the option on, while a stored null switches it off.
  const showsFlag = race?.fixed_laps_checkered_on_winner;
  return {
    ...basics,
    entries: basics.entries.map(withDefaults),
    startPolicy: {
      auto_create_missing_start: policy('auto_create_missing_start'),
      allow_finish_without_start: policy('allow_finish_without_start'),
      allow_first_loop_as_start: policy('allow_first_loop_as_start'),
    },
    lap_length_meters: String(race?.lap_length_meters || ''),
    objective_type: isTimed ? 'TARGET_MINUTES' : 'TARGET_LAPS',
    target_laps: String(race?.target_laps ?? ''),
    duration_minutes: limit > 0 ? String(Math.floor(limit / MINUTE)) : '',
    fixed_laps_checkered_on_winner: showsFlag === undefined || Boolean(showsFlag),
    cutoff_enforced: isTimed && Boolean(race?.cutoff_enforced),
    cutoff_marks_finish: isTimed && Boolean(race?.cutoff_marks_finish),
    initial_finish_crossing: race?.initial_finish_crossing === true,
    initial_section_distance_meters: String(race?.initial_section_distance_meters ?? ''),
  };
}

/**
 * Fills only the gaps, so stored values such as a lap_id of 0 are kept. A missing sector number is
 * derived from the position: index 2 gives 3.
 */
function withDefaults(entry: RaceEntry, index: number): RaceEntry {
  return {
    ...entry,
    lap_id: entry.lap_id ?? 1,
    checkpoint_type: entry.checkpoint_type ?? CHECKPOINT_TYPE.INTERMEDIATE,
    multiple_laps: entry.multiple_laps ?? 'ONE_TO_X_LAPS',
    closes_lap: Boolean(entry.closes_lap),
    sector_seq: entry.sector_seq ?? index + 1,
  };
}

export const hasLapGate = (entries: readonly RaceEntry[]): boolean =>
  entries.some((entry) => entry.closes_lap);

/**
 * The order of the checks decides which message is shown: a missing choice first, then a
 * duplicate, then the lap gate. Until a lap gate exists, both roles are accepted, so the gate ends
 * up as the last entry added.
 */
function entryRefusal(
  entries: readonly RaceEntry[],
  checkpoint: Checkpoint | undefined,
  role: LapsRole,
): string {
  if (!checkpoint) return NO_CHECKPOINT_PICKED;
  if (entries.some((entry) => entry.checkpoint_token === checkpoint.checkpoint_token)) {
    return 'Checkpoint already added to the race';
  }
  if (!hasLapGate(entries)) return '';
  return role === 'LAP_GATE'
    ? 'Only one lap gate can be added per race'
    : 'No more sectors can be added once the lap gate is defined';
}

/**
 * Does not check whether the entry is allowed, so entryRefusal has to be asked first. The current
 * number of entries serves as the index, so a third entry gets sector number 3.
 */
function addEntry(draft: LapsDraft, checkpoint: Checkpoint, role: LapsRole): LapsDraft {
  const entry = { ...newEntry(checkpoint, role), closes_lap: role === 'LAP_GATE' };
  return { ...draft, entries: [...draft.entries, withDefaults(entry, draft.entries.length)] };
}

/**
 * Renumbers from 1 to close the gap. Removing the lap gate makes it possible to add sectors again,
 * because the gate is looked up in the entries each time.
 */
function removeEntry(draft: LapsDraft, id: number): LapsDraft {
  const kept = draft.entries.filter((entry) => entry.id !== id);
  return { ...draft, entries: kept.map((entry, index) => ({ ...entry, sector_seq: index + 1 })) };
}

/** Returns the whole number at the start of the string, or null if this number is not positive. */
function positiveWhole(text: string): number | null {
  // '12.7' gives 12, while '', '0' and '-1' give null.
  const number = Number.parseInt(text, 10);
  return Number.isFinite(number) && number > 0 ? number : null;
}

/** Fractions are rejected, because rounding them would change the race without notice. */
function objectiveProblem(text: string, missingText: string, fractionText: string): string {
  // '0.5' has the whole part 0, so it gets the message for a missing number. '5.5' passes this
  // line and is rejected by the next one, and so is '5abc', which Number turns into NaN.
  if (!positiveWhole(text)) return missingText;
  return Number.isInteger(Number(text)) ? '' : fractionText;
}

/**
 * Validates the field of the chosen objective and ignores the other, so leftover text in the
 * hidden choice cannot block saving.
 */
function problems(draft: LapsDraft): Problems<LapsDraft> {
  const { lap_length_meters: length, target_laps, duration_minutes } = draft;
  const isTimed = draft.objective_type === 'TARGET_MINUTES';
  // An empty distance converts to 0 and a non-numeric one to NaN. Neither is greater than 0, so
  // both are reported, but only while the initial crossing is switched on.
  const lacksDistance = draft.initial_finish_crossing && !(Number(draft.initial_section_distance_meters) > 0);
  return {
    ...basicProblems(draft, 20),
    lap_length_meters: length.trim() && !positiveWhole(length) ? 'Provide a positive lap length' : '',
    target_laps: isTimed
      ? ''
      : objectiveProblem(target_laps, 'Provide a positive number of laps', 'Enter a whole number of laps'),
    duration_minutes: isTimed
      ? objectiveProblem(
          duration_minutes,
          'Provide a positive number of minutes',
          'Enter a whole number of minutes',
        )
      : '',
    initial_section_distance_meters: lacksDistance ? 'Provide a positive initial section distance' : '',
  };
}

export const LAPS_FORMAT: RaceFormat<LapsDraft, LapsRole> = {
  draftOf,
  firstRole: 'SECTOR',
  entryRefusal,
  addEntry,
  removeEntry,
  problems,
};

/** Includes only the chosen objective and its options. */
export function toLapsRaceInput(
  draft: LapsDraft,
  edited: Race | null,
): FormInput<NewRaceInput, 'initial_finish_crossing' | 'initial_section_distance_meters'> {
  // At most one of target and minutes is not null, and the options below depend on which one it
  // is.
  const target = draft.objective_type === 'TARGET_LAPS' ? positiveWhole(draft.target_laps) : null;
  const minutes = draft.objective_type === 'TARGET_MINUTES' ? positiveWhole(draft.duration_minutes) : null;
  const cutoff_enforced = minutes !== null && draft.cutoff_enforced;
  const { initial_finish_crossing } = draft;
  // Switching the crossing off sends a null distance, which clears the stored one.
  const initialSection = {
    initial_finish_crossing,
    initial_section_distance_meters: initial_finish_crossing
      ? Number(draft.initial_section_distance_meters)
      : null,
  };
  // The initial section is sent if it is switched on or if the edited race already has a value for
  // it, so that switching it off reaches the backend. Otherwise both keys are absent. A null
  // number of minutes passes through the multiplication as null, while 90 minutes become 5,400,000
  // ms.
  return {
    ...basicInput(draft),
    ...draft.startPolicy,
    ...((initial_finish_crossing || edited?.initial_finish_crossing != null) && initialSection),
    timing_format: RACE_TIMING_FORMAT.TIME_TRIAL,
    start_creation_mode: 'RACE_START_TIME',
    target_laps: target,
    duration_limit_ms: minutes && minutes * MINUTE,
    cutoff_enforced,
    cutoff_policy: 'COUNT_LAST_TOUCHED_CHECKPOINT',
    cutoff_marks_finish: cutoff_enforced && draft.cutoff_marks_finish,
    fixed_laps_checkered_on_winner: target !== null && draft.fixed_laps_checkered_on_winner,
    lap_length_meters: positiveWhole(draft.lap_length_meters),
  };
}
