import type { Passing } from '../../domain/generated/records';
import {
  appendCheckpointLivePage,
  reconcileCheckpointPage,
  type CheckpointLivePage,
} from '../../domain/rules/livePassingsPage';

/** A read that leaves so long after a row came knows better than the row, also where a read model lags. */
export const LIVE_ROW_MARGIN_MS = 3000;
/** So long a live row stands in for the backend's own, when no such read answers. */
export const LIVE_ROW_LIFE_MS = 10_000;

/** A page of the backend with the rows that came live or were marked here. */
export interface LivePage extends CheckpointLivePage {
  /** When each of those came, by its token. */
  cameAt: ReadonlyMap<string, number>;
}

export interface PageRequest {
  /** Names the page; `countScope` names the list that it is a page of. */
  scope: string;
  countScope: string;
  limit: number;
  /** Only the first page without a search takes live rows. */
  allowLive: boolean;
}

export const NO_PAGE: LivePage = {
  scope: '',
  countScope: '',
  sourceRows: [],
  totalCount: 0,
  rows: [],
  cameAt: new Map(),
};

const tokenOf = (passing: Passing) => passing.passing_token ?? '';

function cameAfter({ cameAt }: LivePage, instant: number): Map<string, number> {
  return new Map([...cameAt].filter(([, at]) => at > instant));
}

/** Notes when rows came; only those on the page are remembered. */
function withArrivals(
  page: CheckpointLivePage,
  earlier: LivePage['cameAt'],
  tokens: readonly string[],
  now: number,
): LivePage {
  const shown = new Set(page.rows.map(tokenOf));
  const arrivals = [...earlier, ...tokens.map((token) => [token, now] as const)];
  return { ...page, cameAt: new Map(arrivals.filter(([token]) => shown.has(token))) };
}

export function takeServerPage(
  page: LivePage,
  request: PageRequest,
  answer: Pick<LivePage, 'sourceRows' | 'totalCount'>,
  readLeftAt: number,
): LivePage {
  const cameAt = cameAfter(page, readLeftAt - LIVE_ROW_MARGIN_MS);
  const liveRows = page.rows.filter((row) => cameAt.has(tokenOf(row)));
  // Without the page before: a young row that it had must outlast an answer that lacks it.
  const young = { ...page, rows: liveRows, sourceRows: [] };
  return { ...reconcileCheckpointPage(young, { ...request, ...answer }), cameAt };
}

export function takeLivePassings(
  page: LivePage,
  request: PageRequest,
  incoming: readonly Passing[],
  now: number,
): LivePage {
  // What was deleted here must not come back with the backend's rows.
  const sourceRows = page.scope === request.scope ? page.rows : [];
  const next = appendCheckpointLivePage(page, {
    ...request,
    sourceRows,
    totalCount: 0,
    incoming: incoming.toReversed(),
  });
  return withArrivals(next, page.cameAt, incoming.map(tokenOf), now);
}

/** Shows what the backend has just confirmed: a new status, or with null that the passings are gone. */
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
  return withArrivals({ ...page, rows }, page.cameAt, tokens, now);
}

/** Puts the backend's rows in the place of live ones that have had their time. */
export function expireLiveRows(page: LivePage, now: number): LivePage {
  const cameAt = cameAfter(page, now - LIVE_ROW_LIFE_MS);
  const serverRows = new Map(page.sourceRows.map((row) => [tokenOf(row), row]));
  const rows = page.rows.map((row) =>
    cameAt.has(tokenOf(row)) ? row : (serverRows.get(tokenOf(row)) ?? row),
  );
  return { ...page, rows, cameAt };
}
