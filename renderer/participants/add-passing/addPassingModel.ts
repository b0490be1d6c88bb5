import type { TFunction } from 'i18next';
import {
  combineDateAndTime,
  formatDateValue,
  isValidDdmmyyyy,
  isValidTimeOfDay,
} from '../../domain/formats/dates';
import { formatWallClock, wallClockMillis } from '../../domain/formats/wallClock';
import type {
  Checkpoint,
  Group,
  Participant,
  Race,
  RaceCheckpoint,
  SavePassingInput,
} from '../../domain/generated/records';
import { groupTimeDifferenceSeconds } from '../../domain/results/builderPrimitives';
import { CFG, CHECKPOINT_TYPE, PASSING_STATUS } from '../../domain/rules/domainConstants';
import { createTimeTrialClock } from '../../domain/rules/raceTimeCalculation';
import { indexCheckpointsByToken } from '../../domain/rules/recordValues';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { formatRaceTimeInput, parseRaceTimeInput, timekeepingFractionDigits } from './raceTimeText';

export interface AddPassingForm {
  /** DD.MM.YYYY */
  date: string;
  /** HH:MM:SS */
  time: string;
  /** Empty if the participant's start is unknown or later than the passing. */
  raceTime: string;
  /** True if the date and time were computed from a typed race time. */
  isByRaceTime?: boolean;
  checkpoint: AddPassingCheckpointOption | null;
  lap: string;
}

export const EMPTY_FORM: AddPassingForm = { date: '', time: '', raceTime: '', checkpoint: null, lap: '' };

export type AddPassingErrors = Partial<Record<keyof AddPassingForm, string>>;

export interface AddPassingCheckpointOption extends RaceCheckpoint {
  value: string;
  label: string;
}

/** Converts between race time and time of day for one participant. Times of day are wall-clock milliseconds. */
export interface RaceTiming {
  start: number | null;
  timekeeping: string | null | undefined;
  isTimeTrial: boolean;
  /** In a laps race, pauses are not counted. */
  raceTimeAt(moment: number): number;
  momentOf(raceTime: number): number;
}

/** Uses the participant's own start time if there is one, otherwise the gun time of their start wave. */
export function raceTimingOf(
  race: Race,
  participant: Pick<Participant, 'individual_start_time' | 'group_id'>,
  { groups, timekeeping }: { groups?: readonly Group[] | null; timekeeping?: string | null },
): RaceTiming {
  const isTimeTrial = isTimeTrialRace(race);
  const timed = isTimeTrial ? race : { ...race, start_mode: 'INDIVIDUAL', pauses: [] };
  const groupOffsetSec = groupTimeDifferenceSeconds(groups, participant.group_id);
  const { individual_start_time } = participant;
  const clock = createTimeTrialClock({ race: timed, participant: { individual_start_time }, groupOffsetSec });
  return {
    start: clock.startMs === null ? null : clock.startMs - clock.groupOffsetMs,
    timekeeping,
    isTimeTrial,
    raceTimeAt: (moment) => clock.elapsedAt(moment)!,
    momentOf: (raceTime) => clock.momentOf(raceTime - clock.groupOffsetMs)!,
  };
}

const CLASSICAL_TYPES: readonly unknown[] = [
  CHECKPOINT_TYPE.START,
  CHECKPOINT_TYPE.INTERMEDIATE,
  CHECKPOINT_TYPE.FINISH,
  CHECKPOINT_TYPE.LAP_GATE,
];

export function checkpointOptions(
  race: Pick<Race, 'checkpoints'> | null,
  checkpoints: readonly Checkpoint[],
  isTimeTrial: boolean,
  t: TFunction,
): AddPassingCheckpointOption[] {
  const known = indexCheckpointsByToken(checkpoints);
  const offered = (race?.checkpoints ?? []).filter(
    (entry) => isTimeTrial || CLASSICAL_TYPES.includes(entry.checkpoint_type),
  );
  return offered.map((entry) => {
    const { checkpoint_token, checkpoint_type, lap_id, sector_seq } = entry;
    const name = known.get(checkpoint_token ?? '')?.name ?? checkpoint_token ?? '';
    const place = isTimeTrial ? `${t('sector')}: ${sector_seq ?? '-'}` : `${t('lap')}: ${lap_id ?? '-'}`;
    const isFinish = !isTimeTrial && lap_id === CFG.LAP_FINISH;
    const pass = isFinish ? t('Finish') : `${place} (${t(checkpoint_type ?? '')})`;
    const value = [checkpoint_token, lap_id, sector_seq].join();
    return { ...entry, value, label: `${name} / ${pass}` };
  });
}

function typedMoment({ date, time }: AddPassingForm): number | null {
  return wallClockMillis(combineDateAndTime(date, time));
}

function clockFields(moment: number): Pick<AddPassingForm, 'date' | 'time'> {
  const text = formatWallClock(moment);
  return { date: formatDateValue(text, 'DD.MM.YYYY') ?? '', time: text.slice(11, 19) };
}

const MAX_RACE_TIME_MS = 100 * 60 * 60 * 1000;

/** Empty if there is no valid race time, for example before the start. */
function raceTimeText(moment: number, timing: RaceTiming): string {
  if (timing.start === null || moment - timing.start >= MAX_RACE_TIME_MS) return '';
  return formatRaceTimeInput(timing.raceTimeAt(moment), timing.timekeeping);
}

function momentOfRaceTime({ raceTime }: AddPassingForm, timing: RaceTiming): number | null {
  const elapsed = parseRaceTimeInput(raceTime, timing.timekeeping);
  return timing.start === null || elapsed === null ? null : timing.momentOf(elapsed);
}

const isSameSecond = (finer: number | null, moment: number) =>
  finer !== null && Math.floor(finer / 1000) === Math.floor(moment / 1000);

/** Also updates the race time. */
export function withClock(
  form: AddPassingForm,
  change: Partial<Pick<AddPassingForm, 'date' | 'time'>>,
  timing: RaceTiming,
): AddPassingForm {
  const changed = { ...form, ...change };
  const moment = typedMoment(changed);
  if (timing.start === null || moment === null) return changed;

  // The race time may contain a fraction of a second, so it is kept if it falls within the typed second.
  if (isSameSecond(momentOfRaceTime(form, timing), moment)) return changed;
  return { ...changed, raceTime: raceTimeText(moment, timing), isByRaceTime: false };
}

/** Also updates date and time. */
export function withRaceTime(form: AddPassingForm, raceTime: string, timing: RaceTiming): AddPassingForm {
  const elapsed = parseRaceTimeInput(raceTime, timing.timekeeping);
  // The input also calls its change handler when the code sets its value.
  if (raceTime === form.raceTime) return form;
  if (timing.start === null || elapsed === null) return { ...form, raceTime };
  return { ...form, raceTime, isByRaceTime: true, ...clockFields(timing.momentOf(elapsed)) };
}

export function withMoment(form: AddPassingForm, moment: number, timing: RaceTiming): AddPassingForm {
  const raceTime = timing.start === null ? form.raceTime : raceTimeText(moment, timing);
  return { ...form, raceTime, isByRaceTime: false, ...clockFields(moment) };
}

export function addPassingErrors(form: AddPassingForm, timing: RaceTiming): AddPassingErrors {
  const errors: AddPassingErrors = {};
  if (!isValidDdmmyyyy(form.date)) errors.date = 'Invalid date format. Use DD.MM.YYYY';
  if (!isValidTimeOfDay(form.time)) errors.time = 'Invalid time format. Use HH:MM:SS (24-hour)';
  if (form.raceTime !== '' && parseRaceTimeInput(form.raceTime, timing.timekeeping) === null)
    errors.raceTime = 'Invalid race time format. Use {{format}}';
  if (!form.checkpoint) errors.checkpoint = 'A checkpoint is required';
  if (timing.isTimeTrial && !(Number.parseInt(form.lap, 10) > 0))
    errors.lap = 'Lap must be a positive number';
  return errors;
}

interface PassingOwner {
  bib?: string | null;
  chip?: string | null;
}

/** The form must have no errors. */
export function passingOf(
  form: AddPassingForm,
  participant: PassingOwner,
  race: Pick<Race, 'race_token'>,
  timing: RaceTiming,
): SavePassingInput {
  const { checkpoint } = form;
  const passing: SavePassingInput = {
    bib: participant.bib,
    chip: participant.chip,
    timestamp: formatWallClock(momentOfPassing(form, timing)),
    checkpoint_token: checkpoint?.checkpoint_token,
    lap_id: checkpoint?.lap_id,
    race_token: race.race_token,
    status: PASSING_STATUS.VALIDATED_BY_USER,
  };
  if (!timing.isTimeTrial) return passing;

  const lap = Number.parseInt(form.lap, 10);
  const closes_lap = checkpoint?.closes_lap;
  return {
    ...passing,
    virtual_lap: lap,
    ...(closes_lap != null && { closes_lap }),
    ...(closes_lap && { lap_no: lap }),
  };
}

/**
 * Prefers the race time, because it can contain a fraction of a second. Uses date and time if they were edited last,
 * because no race time exists for a moment during a pause.
 */
function momentOfPassing(form: AddPassingForm, timing: RaceTiming): number {
  const byClock = typedMoment(form)!;
  const byRaceTime = momentOfRaceTime(form, timing);
  const hasFraction = timekeepingFractionDigits(timing.timekeeping) > 0;
  const isFiner = form.isByRaceTime || (hasFraction && isSameSecond(byRaceTime, byClock));
  return isFiner && byRaceTime !== null ? byRaceTime : byClock;
}
