/*
 * Filters rows by the columns of their participant and cuts one page out of a list, together with
 * the list's full length.
 */
import type { ColumnFilterInput, Participant } from '../../renderer/domain/generated/records';
import { columnFilter } from '../../renderer/domain/contracts/columnFilter';

export function rowFilter(
  filter: ColumnFilterInput | null | undefined,
  participants: ReadonlyMap<string, Participant>,
): (row: { participant_token?: string | null }) => boolean {
  if (!filter) return () => true;
  const passes = columnFilter(filter);
  // A row without a known participant is tested as an empty record, so the filter decides whether
  // it stays.
  return ({ participant_token }) => passes(participants.get(participant_token ?? '') ?? {});
}

export interface PageWindow {
  offset?: number | null;
  limit?: number | null;
}

export interface Page<Row> {
  items: Row[];
  /** The number of rows on all pages together. */
  total_count: number;
  offset: number;
  limit: number;
}

/**
 * With 50 rows, offset 40 and limit 20, the page has 10 items but still reports limit 20.
 */
export function pageOf<Row>(rows: readonly Row[], { offset, limit }: PageWindow): Page<Row> {
  const from = offset ?? 0;
  const count = limit ?? rows.length;
  return { items: rows.slice(from, from + count), total_count: rows.length, offset: from, limit: count };
}
