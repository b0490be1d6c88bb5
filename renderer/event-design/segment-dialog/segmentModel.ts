import type { SegmentFieldsFragment } from '../../data/generated/graphql';
import type { FormInput } from '../../domain/contracts/formInput';
import type { Checkpoint, Group, NewSegmentInput, Race, Segment } from '../../domain/generated/records';
import { raceOrderOverrideGroupIds } from '../../domain/results/builderPrimitives';
import { CFG, CHECKPOINT_TYPE, RACE_TIMING_FORMAT } from '../../domain/rules/domainConstants';
import {
  GUNSHOT_CHECKPOINT,
  isNoDistanceDiscipline,
  isSameSegmentName,
  segmentEndText,
  segmentNameProblem,
} from '../../domain/rules/segmentRecord';

export interface SegmentDetails {
  /** The race's token. */
  race: string | null;
  name: string;
  order: number;
  /** In the format of `passKey`. */
  from: string | null;
  to: string | null;
  discipline: string | null;
  distance: string;
  units: string | null;
  race_order: boolean;
  race_order_override_group_ids: readonly string[];
}

export type SegmentProblems = Record<
  'race' | 'name' | 'order' | 'from' | 'to' | 'discipline' | 'distance' | 'units',
  string
>;

export interface SegmentFormContext {
  races: readonly Race[];
  segments: readonly Segment[];
  segmentToEdit: Segment | null;
}

export const newSegmentDetails: Readonly<SegmentDetails> = {
  race: null,
  name: '',
  order: 0,
  from: null,
  to: null,
  discipline: null,
  distance: '0',
  units: null,
  race_order: false,
  race_order_override_group_ids: [],
};

export const noSegmentProblems: Readonly<SegmentProblems> = {
  race: '',
  name: '',
  order: '',
  from: '',
  to: '',
  discipline: '',
  distance: '',
  units: '',
};

const UNITS = { METERS: 'Meters', KILOMETERS: 'Kilometers', NONE: 'None' };

type Translate = (key: string) => string;

export function unitOptions(t: Translate) {
  return Object.entries(UNITS).map(([value, label]) => ({ value, label: t(label) }));
}

/** The segments of laps races are created automatically. */
export function segmentRaceOptions(races: readonly Race[]) {
  return races
    .filter((race) => race.timing_format !== RACE_TIMING_FORMAT.TIME_TRIAL)
    .map((race) => ({ value: race.race_token ?? '', label: race.name ?? '' }));
}

function passKey(token: string | null | undefined, lap: number | null | undefined): string {
  return `${token}|${lap ?? 0}`;
}

export function segmentEndOptions(race: Race | undefined, checkpoints: readonly Checkpoint[], t: Translate) {
  if (!race) return { from: [], to: [] };
  const passes = (race.checkpoints ?? []).map(({ checkpoint_token, lap_id, checkpoint_type }) => ({
    type: checkpoint_type ?? '',
    value: passKey(checkpoint_token, lap_id),
    label:
      segmentEndText(checkpoint_token, lap_id, checkpoints, t) +
      (lap_id === CFG.LAP_FINISH ? '' : ` (${t(checkpoint_type ?? '')})`),
  }));
  const ofTypes = (...types: string[]) => passes.filter(({ type }) => types.includes(type));
  const { checkpoint_token, lap_id, label } = GUNSHOT_CHECKPOINT;
  return {
    from: [
      { value: passKey(checkpoint_token, lap_id), label: t(label) },
      ...ofTypes(CHECKPOINT_TYPE.START, CHECKPOINT_TYPE.INTERMEDIATE),
    ],
    to: ofTypes(CHECKPOINT_TYPE.FINISH, CHECKPOINT_TYPE.INTERMEDIATE),
  };
}

export function segmentDetails(segment: SegmentFieldsFragment | null): SegmentDetails {
  if (!segment) return newSegmentDetails;
  const hasNoDistance = isNoDistanceDiscipline(segment.discipline);
  const race_order = segment.race_order_segment === true;
  return {
    race: segment.race_token ?? null,
    name: segment.name ?? '',
    order: segment.order ?? 0,
    from: passKey(segment.checkpoint_from, segment.lap_from),
    to: passKey(segment.checkpoint_to, segment.lap_to),
    discipline: hasNoDistance ? 'NONE' : (segment.discipline ?? null),
    distance: hasNoDistance ? '0' : String(segment.distance ?? 0),
    units: hasNoDistance ? 'NONE' : (segment.units ?? null),
    race_order,
    race_order_override_group_ids: race_order ? [] : raceOrderOverrideGroupIds(segment),
  };
}

function otherSegments(race: string | null, { segments, segmentToEdit }: SegmentFormContext): Segment[] {
  return segments.filter(
    ({ race_token, segment_token }) => race_token === race && segment_token !== segmentToEdit?.segment_token,
  );
}

/** Returns the other segment that already ranks the race. Only one segment can rank a race. */
export function otherRaceOrderSegment(race: string | null, context: SegmentFormContext): Segment | undefined {
  return otherSegments(race, context).find((segment) => segment.race_order_segment);
}

export function withRace(
  details: SegmentDetails,
  race: string | null,
  context: SegmentFormContext,
): SegmentDetails {
  const race_order = details.race_order && !otherRaceOrderSegment(race, context);
  return { ...details, race, from: null, to: null, race_order, race_order_override_group_ids: [] };
}

export function withDiscipline(details: SegmentDetails, discipline: string | null): SegmentDetails {
  if (!isNoDistanceDiscipline(discipline)) return { ...details, discipline };
  return { ...details, discipline, distance: '0', units: 'NONE' };
}

/** Returns the groups that are not ranked by another segment of the race. */
export function overrideGroupOptions(
  details: SegmentDetails,
  groups: readonly Group[],
  context: SegmentFormContext,
): string[] {
  const taken = otherSegments(details.race, context).flatMap(raceOrderOverrideGroupIds);
  const labels = groups.map((group) => (group.label ?? '').trim()).filter(Boolean);
  return [...new Set(labels)].filter(
    (label) => details.race_order_override_group_ids.includes(label) || !taken.includes(label),
  );
}

export function segmentProblems(
  details: SegmentDetails,
  context: SegmentFormContext,
  ends: ReturnType<typeof segmentEndOptions>,
): SegmentProblems {
  const { race, name, order, discipline, distance, units } = details;
  const isTaken = otherSegments(race, context).some((other) => isSameSegmentName(other.name, name));
  const isKnownRace = segmentRaceOptions(context.races).some(({ value }) => value === race);
  const hasDistance = discipline !== null && !isNoDistanceDiscipline(discipline);
  return {
    race: isKnownRace ? '' : 'A race is required',
    name: segmentNameProblem(name) || (isTaken ? 'Segment name must be unique' : ''),
    order: isWholeNumber(order, 0, 1000) ? '' : 'An order number is required between 0 and 1000',
    from: ends.from.some(({ value }) => value === details.from) ? '' : 'An initial checkpoint is required',
    to: ends.to.some(({ value }) => value === details.to) ? '' : 'A finish checkpoint is required',
    discipline: discipline ? '' : 'A discipline is required',
    units: hasDistance && !units ? 'A unit is required for the distance' : '',
    distance:
      hasDistance && !isWholeNumber(distance, 1, 100_000)
        ? 'A valid distance value greater than 0 is required'
        : '',
  };
}

function isWholeNumber(value: unknown, min: number, max: number): boolean {
  const number = Number(value);
  return Number.isInteger(number) && number >= min && number <= max;
}

export function toSegmentInput(details: SegmentDetails): FormInput<NewSegmentInput> {
  const [checkpoint_from, lap_from] = passOf(details.from);
  const [checkpoint_to, lap_to] = passOf(details.to);
  const hasNoDistance = isNoDistanceDiscipline(details.discipline);
  return {
    name: details.name,
    race_token: details.race,
    order: Number(details.order),
    checkpoint_from,
    lap_from,
    checkpoint_to,
    lap_to,
    discipline: details.discipline,
    distance: hasNoDistance ? 0 : Number(details.distance),
    units: hasNoDistance ? 'NONE' : details.units,
    race_order_segment: details.race_order,
    race_order_override_group_ids: details.race_order ? [] : [...details.race_order_override_group_ids],
    show_relative_positions: false,
    show_pace: false,
    show_accumulated_time: false,
  };
}

function passOf(key: string | null): [token: string, lap: number] {
  const [token = '', lap] = (key ?? '').split('|');
  return [token, Number(lap)];
}
