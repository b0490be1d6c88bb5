import type { Passing } from '../../domain/generated/records';
import {
  appendCheckpointLivePage,
  reconcileCheckpointPage,
  type CheckpointLivePage,
} from '../../domain/rules/livePassingsPage';

/**
 * The backend's list may be slightly older than the live passings. A response replaces a live row only if its request
 * was sent at least this long after the row arrived.
 */
export const LIVE_ROW_MARGIN_MS = 3000;
/** If no request succeeds, a live row is replaced after this time by the last row that the backend sent. */
export const LIVE_ROW_LIFETIME_MS = 10_000;

/** A page of passings from the backend, combined with live passings and with changes that were made on this screen. */
export interface LivePage extends CheckpointLivePage {
  /** The keys are the tokens of the passings. */
  arrivedAt: ReadonlyMap<string, number>;
}

export interface PageRequest {
  /** `scope` identifies the page, and `countScope` identifies the whole list. */
  scope: string;
  countScope: string;
  limit: number;
  /** Live passings are added only if the newest ones are on screen, and only if there is no search or filter. */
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

/** Also removes the arrival times of rows that are no longer on the page. */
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
  // Omits the previous server rows, so that recent live rows stay on the page even if the response does not contain
  // them yet.
  const young = { ...page, rows: liveRows, sourceRows: [] };
  return { ...reconcileCheckpointPage(young, { ...request, ...answer }), arrivedAt };
}

export function addLivePassings(
  page: LivePage,
  request: PageRequest,
  incoming: readonly Passing[],
  now: number,
): LivePage {
  // The last response may still contain passings that have just been deleted on this screen, so new passings are added
  // to the rows on screen.
  const sourceRows = page.scope === request.scope ? page.rows : [];
  const next = appendCheckpointLivePage(page, {
    ...request,
    sourceRows,
    totalCount: 0,
    incoming: incoming.toReversed(),
  });
  return withArrivals(next, page.arrivedAt, incoming.map(tokenOf), now);
}

/** `status` is null if the passings were deleted. */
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

/** Replaces live rows that are too old with the rows that the backend sent. */
export function expireLiveRows(page: LivePage, now: number): LivePage {
  const arrivedAt = arrivedAfter(page, now - LIVE_ROW_LIFETIME_MS);
  const serverRows = new Map(page.sourceRows.map((row) => [tokenOf(row), row]));
  const rows = page.rows.map((row) =>
    arrivedAt.has(tokenOf(row)) ? row : (serverRows.get(tokenOf(row)) ?? row),
  );
  return { ...page, rows, arrivedAt };
}
