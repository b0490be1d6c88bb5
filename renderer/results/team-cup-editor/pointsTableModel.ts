import type { TFunction } from 'i18next';
import type { TeamCupPoints } from '../../domain/generated/records';

const MAX_POINTS_TABLE_POSITION = 2 ** 31 - 1;
const NEW_ROW_POINTS = 30;
export const MIN_POINTS_TABLE_ROWS = 3;

const ERROR_TEXTS = {
  REQUIRED: 'Position is required',
  FORMAT: 'Use a position or range such as 10-99',
  OUT_OF_RANGE: 'Position is too large',
  RANGE_ORDER: 'Range end must be greater than or equal to its start',
  OVERLAP: 'Position ranges cannot overlap',
};
export type PointsTablePositionError = keyof typeof ERROR_TEXTS;

/** A row exactly as the operator typed it. */
export interface PointsTableEditorRow {
  position: string;
  points: string;
}

interface Positions {
  valid: true;
  position: number;
  /** Null for a single position. 0 for a range without an end, such as "15-". */
  endPosition: number | null;
}
type ParsedPosition = Positions | { valid: false; error: PointsTablePositionError };

export function pointsTablePositionErrorText(
  error: PointsTablePositionError | null | undefined,
  t: TFunction,
): string {
  return error ? t(ERROR_TEXTS[error]) : '';
}

function parsePointsTablePosition(text: string): ParsedPosition {
  if (text.trim() === '') return { valid: false, error: 'REQUIRED' };
  const [, start, end] = /^([1-9]\d*)(?:-(0|[1-9]\d*))?$/.exec(text.trim()) ?? [];
  if (!start) return { valid: false, error: 'FORMAT' };

  const position = Number(start);
  const endPosition = end ? Number(end) : null;
  if (Math.max(position, endPosition ?? 0) > MAX_POINTS_TABLE_POSITION)
    return { valid: false, error: 'OUT_OF_RANGE' };
  if (endPosition && endPosition < position) return { valid: false, error: 'RANGE_ORDER' };
  return { valid: true, position, endPosition };
}

const lastOf = ({ position, endPosition }: Positions) =>
  endPosition === 0 ? Infinity : (endPosition ?? position);

const overlap = (a: Positions, b: Positions) =>
  Math.max(a.position, b.position) <= Math.min(lastOf(a), lastOf(b));

export function validatePointsTablePositions(texts: readonly string[]) {
  const parsed = texts.map(parsePointsTablePosition);
  const errors = parsed.map((own): PointsTablePositionError | null => {
    if (!own.valid) return own.error;
    return parsed.some((other) => other !== own && other.valid && overlap(own, other)) ? 'OVERLAP' : null;
  });
  return { valid: errors.every((error) => error === null), parsed, errors };
}

export const validateRows = (rows: readonly PointsTableEditorRow[]) =>
  validatePointsTablePositions(rows.map(({ position }) => position));

/** Whether the text is a valid position or range, or the beginning of one. */
export function isTypablePosition(text: string): boolean {
  return /^([1-9]\d*)?(-(0|[1-9]\d*)?)?$/.test(text);
}

function formatPointsTablePosition({ position, endPosition }: TeamCupPoints): string {
  return endPosition == null ? String(position ?? '') : `${position ?? ''}-${endPosition}`;
}

export function toPointsTableEditorRows(
  table: readonly TeamCupPoints[] | null | undefined,
): PointsTableEditorRow[] {
  return (table ?? []).map((entry) => ({
    position: formatPointsTablePosition(entry),
    points: String(entry.points ?? 0),
  }));
}

/** Returns null if a position is invalid, or if the last range has no end. */
export function nextPointsRow(rows: readonly PointsTableEditorRow[]): PointsTableEditorRow | null {
  const { valid, parsed } = validateRows(rows);
  const last = Math.max(0, ...parsed.map((entry) => (entry.valid ? lastOf(entry) : 0)));
  return valid && last < Infinity ? { position: String(last + 1), points: String(NEW_ROW_POINTS) } : null;
}

export function toPointsTable(rows: readonly PointsTableEditorRow[]): TeamCupPoints[] {
  return rows.flatMap((row) => {
    const parsed = parsePointsTablePosition(row.position);
    if (!parsed.valid) return [];
    const { position, endPosition } = parsed;
    return { position, ...(endPosition !== null && { endPosition }), points: Number(row.points) };
  });
}
