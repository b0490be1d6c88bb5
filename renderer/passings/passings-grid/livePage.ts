import type { Passing } from '../../domain/generated/records';
import {
  appendCheckpointLivePage,
  reconcileCheckpointPage,
  type CheckpointLivePage,
} from '../../domain/rules/livePassingsPage';

/**
 * A request that is sent this long after a live row arrived returns newer data than the row, even if the read model
 * lags.
 */
export const LIVE_ROW_MARGIN_MS = 3000;
/** A live row replaces the backend's row for at most this long if all requests fail. */
export const LIVE_ROW_LIFE_MS = 10_000;

/** A page of passings from the backend, with rows that arrived live or were changed on this screen. */
export interface LivePage extends CheckpointLivePage {
  /** The arrival time of each live or changed row, by its token. */
  arrivedAt: ReadonlyMap<string, number>;
}

export interface PageRequest {
  /** Identifies the page. `countScope` identifies the list that it belongs to. */
  scope: string;
  countScope: string;
  limit: number;
  /** Live rows only appear on the first page, and only without a search. */
  allowLive: boolean;
}

export const NO_PAGE: LivePage = {
  scope: '',
  countScope: '',
  sourceRows: [],
  totalCount: 0,
  rows: [],
  arrivedAt: new Map(),
};

const tokenOf = (passing: Passing) => passing.passing_token ?? '';

function arrivedAfter({ arrivedAt }: LivePage, instant: number): Map<string, number> {
  return new Map([...arrivedAt].filter(([, at]) => at > instant));
}

/** Adds the arrival times of these rows. Only rows on the page are remembered. */
function withArrivals(
  page: CheckpointLivePage,
  earlier: LivePage['arrivedAt'],
  tokens: readonly string[],
  now: number,
): LivePage {
  const shown = new Set(page.rows.map(tokenOf));
  const arrivals = [...earlier, ...tokens.map((token) => [token, now] as const)];
  return { ...page, arrivedAt: new Map(arrivals.filter(([token]) => shown.has(token))) };
}

export function applyServerPage(
  page: LivePage,
  request: PageRequest,
  answer: Pick<LivePage, 'sourceRows' | 'totalCount'>,
  sentAt: number,
): LivePage {
  const arrivedAt = arrivedAfter(page, sentAt - LIVE_ROW_MARGIN_MS);
  const liveRows = page.rows.filter((row) => arrivedAt.has(tokenOf(row)));
  // Omits the previous server rows, so that a recent live row stays even if the response lacks it.
  const young = { ...page, rows: liveRows, sourceRows: [] };
  return { ...reconcileCheckpointPage(young, { ...request, ...answer }), arrivedAt };
}

export function addLivePassings(
  page: LivePage,
  request: PageRequest,
  incoming: readonly Passing[],
  now: number,
): LivePage {
  // Uses the rows on screen. Those of the backend may include passings that were just deleted here.
  const sourceRows = page.scope === request.scope ? page.rows : [];
  const next = appendCheckpointLivePage(page, {
    ...request,
    sourceRows,
    totalCount: 0,
    incoming: incoming.toReversed(),
  });
  return withArrivals(next, page.arrivedAt, incoming.map(tokenOf), now);
}

/** Shows a change that the backend has confirmed: a new status, or null for a deletion. */
export function changeRows(
  page: LivePage,
  tokens: readonly string[],
  status: string | null,
  now: number,
): LivePage {
  const rows = page.rows.flatMap((row) => {
    if (!tokens.includes(tokenOf(row))) return row;
    return status === null ? [] : { ...row, status };
  });
  return withArrivals({ ...page, rows }, page.arrivedAt, tokens, now);
}

/** Replaces expired live rows by those of the backend. */
export function expireLiveRows(page: LivePage, now: number): LivePage {
  const arrivedAt = arrivedAfter(page, now - LIVE_ROW_LIFE_MS);
  const serverRows = new Map(page.sourceRows.map((row) => [tokenOf(row), row]));
  const rows = page.rows.map((row) =>
    arrivedAt.has(tokenOf(row)) ? row : (serverRows.get(tokenOf(row)) ?? row),
  );
  return { ...page, rows, arrivedAt };
}
