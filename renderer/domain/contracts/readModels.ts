/**
 * Decides which read models from the backend a screen may show. The backend builds read models in the background, so a
 * response can be incomplete, or older than the data on screen.
 */

import { isRecord } from '../formats/isRecord';
import { parseJsonText } from '../formats/parseJsonText';

type JsonRecord = Record<string, unknown>;

export interface RaceScope {
  event_token: string;
  race_token: string;
}

export type ResultsPage = {
  items?: unknown[] | null;
  total_count?: number | null;
  read_request_id?: string | null;
  read_model_ready?: boolean | null;
  cache_stale?: boolean | null;
  read_model_status?: string | null;
  read_model_version?: number | string | null;
  read_model_active_version?: number | string | null;
  version?: number | string | null;
  status_counts?: unknown;
  event_token?: string | null;
  race_token?: string | null;
};

/** Accepts an object or a JSON string. Returns null for anything else. */
export function normalizePage<Page extends object = ResultsPage>(value: unknown): Page | null {
  const page = parseJsonText(value);
  return isRecord(page) ? (page as Page) : null;
}

export function isResultsPagePending(page: ResultsPage | null | undefined): boolean {
  if (!page || page.read_model_ready === false || page.cache_stale === true) return true;
  return READ_MODEL_REFRESH_STATUSES.includes(readModelStatusOf(page));
}

/** While a read model has one of these statuses, the backend is recalculating the race. */
export const READ_MODEL_REFRESH_STATUSES: readonly (string | null)[] = ['building', 'dirty'];

export function readModelStatusOf(readModel: unknown): string | null {
  return textField(readModel, 'read_model_status')?.toLowerCase() ?? null;
}

/** Returns null for read models from the local backend, because they are always complete. */
export function cloudReadModelStatus(readModel: unknown): string | null {
  return textField(readModel, 'source') === 'cloud-read-model' ? readModelStatusOf(readModel) : null;
}

export function readModelErrorOf(readModel: unknown): string | null {
  return textField(readModel, 'read_model_error');
}

function textField(readModel: unknown, field: string): string | null {
  return String(normalizePage<JsonRecord>(readModel)?.[field] ?? '').trim() || null;
}

export type RememberedPage<Page> = { scopeKey: string; page: Page };

/** Keeps the last complete page of the same scope until a complete response arrives. */
export function selectResultsPageRead<Page extends ResultsPage>(read: {
  incoming: Page | null;
  previous: RememberedPage<Page> | null;
  scopeKey: string;
  requestId: string;
  requireRequestId?: boolean;
  error?: boolean;
}): { page: Page | null; remember: RememberedPage<Page> | null; pending: boolean } {
  const { incoming, previous, scopeKey, requestId, requireRequestId = true, error = false } = read;
  const isResponseToRequest = !requireRequestId || incoming?.read_request_id === requestId;
  const isUsable = !error && !isResultsPagePending(incoming) && Array.isArray(incoming?.items);
  if (incoming && isResponseToRequest && isUsable) {
    return { page: incoming, remember: { scopeKey, page: incoming }, pending: false };
  }
  return { page: previous?.scopeKey === scopeKey ? previous.page : null, remember: null, pending: true };
}

export function readModelVersion(readModel: unknown): number | null {
  return firstVersion(readModel, ['read_model_version', 'version']);
}

export function activeReadModelVersion(readModel: unknown): number | null {
  return firstVersion(readModel, ['read_model_version', 'read_model_active_version', 'version']);
}

/**
 * Reads the version from the first field that is present. If that version is invalid, returns null without trying the
 * other fields.
 */
function firstVersion(readModel: unknown, fields: string[]): number | null {
  const record = normalizePage<JsonRecord>(readModel);
  const field = fields.find((name) => record?.[name] != null);
  return field ? toVersion(record?.[field]) : null;
}

function toVersion(value: unknown): number | null {
  const isNumeric = typeof value === 'number' || (typeof value === 'string' && value.trim() !== '');
  const version = isNumeric ? Number(value) : NaN;
  return Number.isFinite(version) && version >= 0 ? version : null;
}

export function keepNewerReadModel<Model>(existing: Model, incoming: Model): Model {
  const existingVersion = activeReadModelVersion(existing);
  const incomingVersion = activeReadModelVersion(incoming);
  const isOlder = existingVersion !== null && incomingVersion !== null && incomingVersion < existingVersion;
  return isOlder ? existing : incoming;
}

type Cell<Value> = { current: Value | null };

/** The screen owns this object, and sets all three values to null when it switches to other data. */
export type ReadModelRefetch<Result> = {
  target: Cell<number>;
  inFlight: Cell<Promise<Result>>;
  applied: Cell<number>;
};

/**
 * Refetches a page to get the requested version, with one request at a time. Returns the running refetch, or null if no
 * refetch is needed. A failed refetch is only repeated if a higher version was requested while it was running.
 */
export function refetchUntilReadModelVersion<Result>(request: {
  refs: ReadModelRefetch<Result>;
  targetVersion: unknown;
  refetchPage?: (() => Promise<Result>) | null;
  getPage: (result: Result) => unknown;
}): Promise<Result> | null {
  const { refs, refetchPage, getPage } = request;
  const targetVersion = toVersion(request.targetVersion);
  if (targetVersion === null) return null;

  const goal = Math.max(refs.target.current ?? 0, targetVersion);
  refs.target.current = goal;
  if (refs.inFlight.current) return refs.inFlight.current;
  if ((refs.applied.current ?? -1) >= goal || !refetchPage) return null;

  const refetch = Promise.resolve().then(refetchPage);
  const isCurrent = () => refs.inFlight.current === running;
  const running: Promise<Result> = refetch
    .then((result) => {
      const version = activeReadModelVersion(getPage(result));
      if (isCurrent() && version !== null && version >= goal) {
        refs.applied.current = Math.max(refs.applied.current ?? 0, version);
      }
      return result;
    })
    .finally(() => {
      if (!isCurrent()) return;
      refs.inFlight.current = null;
      if ((refs.target.current ?? 0) > goal) {
        refetchUntilReadModelVersion({ ...request, targetVersion: refs.target.current })?.catch(
          () => undefined,
        );
      }
    });
  refs.inFlight.current = running;
  return running;
}

/** Whether the candidate contains status counts that are at least as new as the reference read model. */
export function isStatusCountsCurrent(reference: unknown, candidate: unknown): boolean {
  if (!normalizePage(candidate)?.status_counts) return false;
  if (!reference) return true;

  const referenceVersion = readModelVersion(reference);
  const candidateVersion = activeReadModelVersion(candidate);
  return referenceVersion === null || candidateVersion === null || candidateVersion >= referenceVersion;
}

/**
 * Whether a message belongs to the given event and race. A message without an event token matches every event, and a
 * message without a race token matches every race.
 */
export function matchesRaceScope(
  payload: { event_token?: unknown; race_token?: unknown } | null | undefined,
  eventToken: unknown,
  raceToken: unknown,
): boolean {
  return isSameOrUnnamed(payload?.event_token, eventToken) && isSameOrUnnamed(payload?.race_token, raceToken);
}

function isSameOrUnnamed(named: unknown, expected: unknown): boolean {
  const token = String(named ?? '').trim();
  return token === '' || token === String(expected ?? '');
}
