import type { Passing } from '../generated/records';

export type CheckpointLivePage = {
  /** Identifies the event, race, checkpoint, page and search on screen. */
  scope: string;
  /** Identifies the set of passings that `totalCount` counts. */
  countScope: string;
  sourceRows: Passing[];
  totalCount: number;
  rows: Passing[];
};

type Compare = (first: Passing, second: Passing) => number;

const DEFAULT_LIMIT = 100;

/** If a passing is in several lists, keeps the first copy. */
export function mergePassingsHead({
  incoming,
  currentHead,
  baseRows,
  limit,
  compare,
}: {
  incoming?: readonly Passing[] | null;
  currentHead?: readonly Passing[] | null;
  baseRows?: readonly Passing[] | null;
  limit?: number | null;
  compare?: Compare;
}): Passing[] {
  const rows = new Map<string, Passing>();
  for (const passing of [...(incoming ?? []), ...(currentHead ?? []), ...(baseRows ?? [])]) {
    const token = textOf(passing.passing_token);
    if (token && !rows.has(token)) rows.set(token, passing);
  }
  const merged = [...rows.values()];
  if (compare) merged.sort(compare);
  return merged.slice(0, Math.max(1, limit || DEFAULT_LIMIT));
}

export function newestPassingFirst(first: Passing, second: Passing): number {
  return (
    compareTexts(textOf(second.timestamp), textOf(first.timestamp)) ||
    compareTexts(textOf(second.passing_token), textOf(first.passing_token))
  );
}

/** Keeps live rows and local changes until the server returns the same data. */
export function reconcileCheckpointPage(
  page: CheckpointLivePage,
  next: Omit<CheckpointLivePage, 'rows'> & { limit?: number | null; allowLive: boolean },
): CheckpointLivePage {
  const { scope, countScope, sourceRows, totalCount, limit, allowLive } = next;
  const isUnchanged =
    page.scope === scope && page.sourceRows === sourceRows && page.totalCount === totalCount;
  if (isUnchanged) return page;

  const server = { scope, countScope, sourceRows, totalCount };
  if (!allowLive) return { ...server, rows: sourceRows };

  const known = [...page.sourceRows, ...sourceRows];
  const isLive = (row: Passing) => !known.some((serverRow) => isSameRow(row, serverRow));
  const liveRows = page.scope === scope ? page.rows.filter(isLive) : [];
  const rows = mergePassingsHead({
    incoming: liveRows,
    baseRows: sourceRows,
    limit,
    compare: newestPassingFirst,
  });
  return { ...server, rows };
}

export function appendCheckpointLivePage(
  page: CheckpointLivePage,
  next: Omit<CheckpointLivePage, 'rows'> & { incoming: readonly Passing[]; limit?: number | null },
): CheckpointLivePage {
  const isSameScope = page.scope === next.scope;
  return {
    scope: next.scope,
    countScope: next.countScope,
    sourceRows: isSameScope ? page.sourceRows : next.sourceRows,
    totalCount: page.countScope === next.countScope ? page.totalCount : next.totalCount,
    rows: mergePassingsHead({
      incoming: next.incoming,
      currentHead: isSameScope ? page.rows : [],
      baseRows: next.sourceRows,
      limit: next.limit,
      compare: newestPassingFirst,
    }),
  };
}

const ROW_FIELDS = [
  'passing_token',
  'event_token',
  'checkpoint_token',
  'race_token',
  'participant_token',
  'timestamp',
  'status',
  'type',
  'lap_id',
  'lap_no',
  'race_time_millis',
] as const satisfies (keyof Passing)[];

function isSameRow(first: Passing, second: Passing): boolean {
  return ROW_FIELDS.every((field) => textOf(first[field]) === textOf(second[field]));
}

function textOf(value: unknown): string {
  return String(value ?? '').trim();
}

function compareTexts(first: string, second: string): number {
  return first < second ? -1 : Number(first > second);
}
