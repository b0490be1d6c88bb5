import type { Participant } from '../../renderer/domain/generated/records';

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

/** Bibs in the order of their numbers, those with letters last. */
export function byBib(a: Pick<Participant, 'bib'>, b: Pick<Participant, 'bib'>): number {
  const first = Number(a.bib || NaN);
  const second = Number(b.bib || NaN);
  if (first < second || (!Number.isNaN(first) && Number.isNaN(second))) return -1;
  if (first > second || (Number.isNaN(first) && !Number.isNaN(second))) return 1;
  return (a.bib ?? '') < (b.bib ?? '') ? -1 : 1;
}
