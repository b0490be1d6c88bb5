import type { TFunction } from 'i18next';
import type { Checkpoint, Race, RaceProgressRow } from '../../domain/generated/records';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';
import { CFG } from '../../domain/rules/domainConstants';
import {
  indexCheckpointsByToken,
  normalizeEnumToken,
  toFiniteNumberOrNull,
  trimToNull,
} from '../../domain/rules/recordValues';
import type { CheckpointDefinition } from '../../grids/columns/columnModel';

export interface ControlCheckpoint extends CheckpointDefinition {
  label: string;
  lapId: number | null;
}

interface CheckpointStats {
  timeMillis: number | null;
  rank: number | null;
  timestamp: string | null;
}

export interface ControlRow extends RaceProgressRow {
  race_time_millis: number | null;
  pace: string | null;
  /** Keyed by the `field` of the checkpoint's column. */
  checkpointStats: Record<string, CheckpointStats>;
}

interface ClassicalControlInput {
  results: readonly (RaceProgressRow | null)[];
  race: Pick<Race, 'checkpoints'> | null | undefined;
  eventCheckpoints: readonly Checkpoint[] | null | undefined;
  showLastArrivalsFirst: boolean;
  t: TFunction;
}

export function buildClassicalControlRows(input: ClassicalControlInput) {
  const started = input.results.filter(
    (row): row is RaceProgressRow =>
      row !== null && normalizeEnumToken(row.participant_status) !== 'NOT_STARTED',
  );
  const ordered = input.showLastArrivalsFirst ? [...started].sort(compareLastArrivals) : started;
  return {
    checkpointDefinitions: checkpointDefinitionsOf(started, input),
    rows: ordered.filter((row) => row.participant_token).map(controlRowOf),
  };
}

function isExcluded({ participant_status }: RaceProgressRow): boolean {
  return isOutOfRaceStatus(participant_status);
}

function atLeast(minimum: number, value: unknown): number | null {
  const number = toFiniteNumberOrNull(value);
  return number !== null && number >= minimum ? number : null;
}

const controlRows = new WeakMap<RaceProgressRow, ControlRow>();

/** Returns the same object for the same row, so that the grid renders only rows that have changed. */
function controlRowOf(row: RaceProgressRow): ControlRow {
  const known = controlRows.get(row) ?? toControlRow(row);
  controlRows.set(row, known);
  return known;
}

function toControlRow(row: RaceProgressRow): ControlRow {
  const stats = (row.checkpoints ?? []).map((split, index) => [
    checkpointField(index),
    {
      timeMillis: toFiniteNumberOrNull(split?.checkpoint_time_millis),
      rank: toFiniteNumberOrNull(split?.checkpoint_rank),
      timestamp: split?.timestamp ?? null,
    },
  ]);
  return {
    ...row,
    race_time_millis: atLeast(0, row.current_race_time_millis),
    official_time_millis: atLeast(0, row.official_time_millis),
    pace: row.official_pace ?? null,
    position: isExcluded(row) ? null : atLeast(1, row.position),
    gap_millis: isExcluded(row) ? null : atLeast(0, row.gap_millis),
    checkpointStats: Object.fromEntries(stats) as ControlRow['checkpointStats'],
  };
}

/** The latest arrivals come first. Participants who are out of the race come last, in their original order. */
function compareLastArrivals(a: RaceProgressRow, b: RaceProgressRow): number {
  if (isExcluded(a) || isExcluded(b)) return Number(isExcluded(a)) - Number(isExcluded(b));
  return (
    compareDescending(atLeast(1, a.position), atLeast(1, b.position)) ||
    compareDescending(atLeast(0, a.current_race_time_millis), atLeast(0, b.current_race_time_millis))
  );
}

/** The highest value comes first, and unknown values come last. */
function compareDescending(a: number | null, b: number | null): number {
  return (b ?? -1) - (a ?? -1);
}

function checkpointField(index: number): string {
  return `checkpoint_${index}`;
}

/** Names that are missing in the rows come from the race's record. */
function checkpointDefinitionsOf(
  rows: readonly RaceProgressRow[],
  { race, eventCheckpoints, t }: ClassicalControlInput,
): ControlCheckpoint[] {
  const names: (string | undefined)[] = [];
  const laps: (number | null | undefined)[] = [];
  const unnamed = (index: number) => t('Checkpoint {{index}}', { index: index + 1 });

  for (const { checkpoints } of rows) {
    checkpoints?.forEach((split, index) => {
      names[index] = trimToNull(split?.checkpoint_name) ?? names[index] ?? unnamed(index);
      laps[index] = toFiniteNumberOrNull(split?.lap_id) ?? laps[index];
    });
  }
  const known = indexCheckpointsByToken(eventCheckpoints);
  race?.checkpoints?.forEach((entry, index) => {
    const token = trimToNull(entry.checkpoint_token);
    names[index] ??= trimToNull(known.get(token ?? '')?.name) ?? token ?? unnamed(index);
    laps[index] ??= toFiniteNumberOrNull(entry.lap_id);
  });

  const definitions = names.map((name, index): ControlCheckpoint => {
    const lapId = laps[index] ?? null;
    return {
      field: checkpointField(index),
      label: name ?? unnamed(index),
      lapId,
      isStart: lapId === CFG.LAP_START,
      isFinish: lapId === CFG.LAP_FINISH,
    };
  });
  return withUniqueLabels(definitions);
}

/** If the course passes a checkpoint twice, the labels of its columns contain the lap. */
function withUniqueLabels(definitions: readonly ControlCheckpoint[]): ControlCheckpoint[] {
  const between = definitions.filter(({ isStart, isFinish }) => !isStart && !isFinish);
  return definitions.map((definition, index) => {
    const { label, lapId } = definition;
    const isRepeated =
      between.includes(definition) && between.filter((other) => other.label === label).length > 1;
    return isRepeated ? { ...definition, label: `${label} (${lapId ?? index + 1})` } : definition;
  });
}

/** Returns whether the race has official times and paces, and the segment that provides them. */
export function officialTimesOf(rows: readonly ControlRow[]) {
  const hasOfficialTimes = rows.some((row) => Number(row.official_time_millis) > 0);
  const named = rows.find((row) => row.official_time_millis != null && row.race_order_segment_name);
  return {
    hasOfficialTimes,
    hasPace: rows.some((row) => trimToNull(row.pace)),
    segmentName: hasOfficialTimes ? (named?.race_order_segment_name ?? null) : null,
  };
}
