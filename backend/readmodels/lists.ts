import type { ColumnFilterInput, Participant } from '../../renderer/domain/generated/records';
import { columnFilter } from '../../renderer/domain/contracts/columnFilter';

/** The rows of participants whom the filters of a grid's columns let through. */
export function inColumns(
  filter: ColumnFilterInput | null | undefined,
  participants: ReadonlyMap<string, Participant>,
): (row: { participant_token?: string | null }) => boolean {
  if (!filter) return () => true;
  const passes = columnFilter(filter);
  return ({ participant_token }) => passes(participants.get(participant_token ?? '') ?? {});
}

/** The window of a list that a page shows. */
export interface PageWindow {
  offset?: number | null;
  limit?: number | null;
}

export interface Page<Row> {
  items: Row[];
  /** All rows that match, not only those of the window. */
  total_count: number;
  offset: number;
  limit: number;
}

export function pageOf<Row>(rows: readonly Row[], { offset, limit }: PageWindow): Page<Row> {
  const from = offset ?? 0;
  const count = limit ?? rows.length;
  return { items: rows.slice(from, from + count), total_count: rows.length, offset: from, limit: count };
}
