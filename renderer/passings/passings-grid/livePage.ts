import type { Passing } from '../../domain/generated/records';
import {
  appendCheckpointLivePage,
  reconcileCheckpointPage,
  type CheckpointLivePage,
} from '../../domain/rules/livePassingsPage';

/**
 * The read model may lag behind live passings. A request only returns newer data than a live row if it is sent this
 * long after the row arrived.
 */
export const LIVE_ROW_MARGIN_MS = 3000;
/** If all requests fail, the backend's row replaces a live row after this time. */
export const LIVE_ROW_LIFETIME_MS = 10_000;

/** A page of passings from the backend. It also contains live passings and changes that were made on this screen. */
export interface LivePage extends CheckpointLivePage {
  /** When each live or changed row arrived, by its token. */
  arrivedAt: ReadonlyMap<string, number>;
}

export interface PageRequest {
  /** Identifies the page. `countScope` identifies the whole list. */
  scope: string;
  countScope: string;
  limit: number;
  /** Whether the page shows live passings: only the first page does, and only without a search. */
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

/** Adds the arrival times of these rows. Rows that are no longer on the page are dropped. */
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
  // Without the previous server rows, a recent live row stays even if the response does not contain it yet.
  const young = { ...page, rows: liveRows, sourceRows: [] };
  return { ...reconcileCheckpointPage(young, { ...request, ...answer }), arrivedAt };
}

export function addLivePassings(
  page: LivePage,
  request: PageRequest,
  incoming: readonly Passing[],
  now: number,
): LivePage {
  // Uses the rows on screen, because the backend's rows may include passings that were just deleted here.
  const sourceRows = page.scope === request.scope ? page.rows : [];
  const next = appendCheckpointLivePage(page, {
    ...request,
    sourceRows,
    totalCount: 0,
    incoming: incoming.toReversed(),
  });
  return withArrivals(next, page.arrivedAt, incoming.map(tokenOf), now);
}

/** Shows a change that the backend has confirmed. The status is null for a deletion. */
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

/** Replaces expired live rows by the backend's rows. */
export function expireLiveRows(page: LivePage, now: number): LivePage {
  const arrivedAt = arrivedAfter(page, now - LIVE_ROW_LIFETIME_MS);
  const serverRows = new Map(page.sourceRows.map((row) => [tokenOf(row), row]));
  const rows = page.rows.map((row) =>
    arrivedAt.has(tokenOf(row)) ? row : (serverRows.get(tokenOf(row)) ?? row),
  );
  return { ...page, rows, arrivedAt };
}
