import type { RaceSegmentDraftInput } from '../../domain/generated/records';
import {
  isNoDistanceDiscipline,
  isSameSegmentName,
  segmentNameProblem,
  toSegmentDistance,
} from '../../domain/rules/segmentRecord';

/** In metres. */
export const MAX_GENERATED_SEGMENT_DISTANCE = 1_000_000;

export interface SegmentRowProblems {
  name?: string;
  discipline?: string;
  distance?: string;
}

export interface ReviewProblems {
  /** The error that concerns the whole list, not a single row. */
  list: string;
  /** Keyed by `generatedSegmentKey`. */
  rows: Readonly<Record<string, SegmentRowProblems>>;
}

export const noReviewProblems: ReviewProblems = { list: '', rows: {} };

export type SegmentRows = readonly RaceSegmentDraftInput[];

export function generatedSegmentKey(segment: RaceSegmentDraftInput, position: number): string {
  const { client_segment_id, checkpoint_from, lap_from, checkpoint_to, lap_to } = segment;
  if (client_segment_id) return client_segment_id;
  return [checkpoint_from ?? 'from', lap_from ?? 0, checkpoint_to ?? 'to', lap_to ?? 0, position].join('-');
}

/** Also adjusts distance and units to the discipline. */
export function withDiscipline(segment: RaceSegmentDraftInput, discipline: string): RaceSegmentDraftInput {
  const distance = isNoDistanceDiscipline(discipline) ? 0 : toSegmentDistance(segment.distance);
  return { ...segment, discipline, distance, units: isNoDistanceDiscipline(discipline) ? 'NONE' : 'METERS' };
}

export function withDistance(segment: RaceSegmentDraftInput, typed: string): RaceSegmentDraftInput {
  const distance = toSegmentDistance(typed);
  const hasNone = isNoDistanceDiscipline(segment.discipline) || distance === 0;
  return { ...segment, distance, units: hasNone ? 'NONE' : 'METERS' };
}

export function withRaceOrderSegment(rows: SegmentRows, chosen: RaceSegmentDraftInput): SegmentRows {
  return rows.map((row) => ({ ...row, race_order_segment: row === chosen }));
}

/** If the removed segment ranked the race, the first remaining segment replaces it. */
export function withoutSegment(rows: SegmentRows, removed: RaceSegmentDraftInput): SegmentRows {
  const left = rows.filter((row) => row !== removed);
  const hasRaceOrder = left.some((row) => row.race_order_segment);
  return left.map((row, index) => ({
    ...row,
    order: index + 1,
    race_order_segment: hasRaceOrder ? row.race_order_segment : index === 0,
  }));
}

export function reviewProblems(rows: SegmentRows): ReviewProblems {
  const found = rows.map(
    (row, index) => [generatedSegmentKey(row, index), rowProblems(rows, index)] as const,
  );
  return {
    list: listProblem(rows),
    rows: Object.fromEntries(found.filter(([, problems]) => problems.name || problems.distance)),
  };
}

export function hasProblems({ list, rows }: ReviewProblems): boolean {
  return list !== '' || Object.keys(rows).length > 0;
}

function rowProblems(rows: SegmentRows, index: number): SegmentRowProblems {
  const { name, discipline, distance } = rows[index]!;
  const isTaken = rows.slice(0, index).some((earlier) => isSameSegmentName(earlier.name, name));
  const length = toSegmentDistance(distance);
  const isLengthWrong =
    !isNoDistanceDiscipline(discipline ?? 'NONE') && (length < 1 || length > MAX_GENERATED_SEGMENT_DISTANCE);
  return {
    name: segmentNameProblem((name ?? '').trim()) || (isTaken ? 'Segment name must be unique' : ''),
    distance: isLengthWrong ? 'A valid distance value greater than 0 is required' : '',
  };
}

function listProblem(rows: SegmentRows): string {
  if (rows.length === 0) return 'Keep at least one generated segment';
  const raceOrderSegments = rows.filter((row) => row.race_order_segment);
  return raceOrderSegments.length === 1 ? '' : 'Select one race order segment';
}

export function toReviewedSegments(rows: SegmentRows): RaceSegmentDraftInput[] {
  return rows.map((row, index) => {
    const discipline = row.discipline || 'NONE';
    const hasNoDistance = isNoDistanceDiscipline(discipline);
    return {
      client_segment_id: row.client_segment_id,
      name: (row.name ?? '').trim(),
      order: index + 1,
      checkpoint_from: row.checkpoint_from,
      lap_from: Number(row.lap_from),
      checkpoint_to: row.checkpoint_to,
      lap_to: Number(row.lap_to),
      discipline,
      distance: hasNoDistance ? 0 : toSegmentDistance(row.distance),
      units: hasNoDistance ? 'NONE' : 'METERS',
      race_order_segment: row.race_order_segment === true,
      show_relative_positions: row.show_relative_positions === true,
      show_pace: row.show_pace === true,
      show_accumulated_time: row.show_accumulated_time === true,
    };
  });
}
