/*
 * Holds the current grant for one recording, builds URLs inside its folder and reads JSON from
 * there. `get` returns the stored grant or waits for `renew`, which checks a new grant before it
 * is stored. `resource` fails without a stored grant, so `get` has to succeed first. `close`
 * clears the grant and aborts the signal that `get`, `renew` and the requests check.
 */
import { isThisComputer, STAND_IN_ORIGIN } from '../service/vistrelAddresses';
import { PRIVATE_REQUEST } from '../service/vistrelClient';
import type { VistrelPlaybackGrant } from '../service/vistrelRecords';

const MAX_GRANT_MS = 300_000;
const RENEW_BEFORE_MS = 45_000;
const READ_TIMEOUT_MS = 10_000;

interface ActiveGrant {
  base: URL;
  token: string;
  /** By this computer's clock. The service's clock is used only to compute how long the grant is valid. */
  endsAt: number;
}

export const playbackUnavailable = () => new Error('VISTREL_PLAYBACK_UNAVAILABLE');
export const playbackDenied = () => new Error('VISTREL_PLAYBACK_DENIED');
export const isRefusal = (status: number | undefined) => status === 401 || status === 403;

/** Renews grants before they expire. Their token is sent only to the recording's folder. */
export function createVistrelPlaybackAccess(
  requestGrant: () => Promise<VistrelPlaybackGrant>,
  recordingId: string,
  {
    fetcher = (address: string, request: RequestInit) => fetch(address, request),
    page = globalThis.location.href,
    standInOrigin = STAND_IN_ORIGIN,
  } = {},
) {
  const closing = new AbortController();
  let activeGrant: ActiveGrant | null = null;
  let renewal: Promise<ActiveGrant> | null = null;

  function isFolderOfRecording(base: URL): boolean {
    const isOwnHost = base.origin === new URL(page).origin && isThisComputer(base);
    const isTrusted = base.protocol === 'https:' || isOwnHost || base.origin === standInOrigin;
    // The address equals origin plus path only without a user name, query or fragment. The slash
    // at the end matters because `resource` compares prefixes: `/r1` would also match `/r10/`.
    return (
      isTrusted && base.href === base.origin + base.pathname && base.pathname.endsWith(`/${recordingId}/`)
    );
  }

  async function renew(): Promise<ActiveGrant> {
    const grant = await requestGrant();
    // The access may have been closed during the request. Without this check, the grant would be
    // stored after `close` had cleared it.
    closing.signal.throwIfAborted();
    const base = URL.canParse(grant.baseUrl, page) ? new URL(grant.baseUrl, page) : null;
    // A date that cannot be parsed gives NaN, which fails both comparisons below.
    const validity = Date.parse(grant.expiresAt) - Date.parse(grant.serverTime);
    const isValid =
      grant.recordingId === recordingId && grant.token && validity > 0 && validity <= MAX_GRANT_MS;
    if (!isValid || !base || !isFolderOfRecording(base)) throw playbackUnavailable();
    if (activeGrant && activeGrant.base.href !== base.href) throw playbackUnavailable();
    activeGrant = { base, token: grant.token, endsAt: Date.now() + validity };
    return activeGrant;
  }

  async function get(force = false): Promise<ActiveGrant> {
    closing.signal.throwIfAborted();
    if (!force && activeGrant && activeGrant.endsAt - Date.now() > RENEW_BEFORE_MS) return activeGrant;
    // Callers share a running request, even if they force a renewal. Once it succeeds or fails,
    // the next call can start another.
    renewal ??= renew().finally(() => (renewal = null));
    return renewal;
  }

  function resource(path: string): string {
    if (!activeGrant || !URL.canParse(path, activeGrant.base)) throw playbackUnavailable();
    // Dots in the path are resolved here, so the prefix check below sees the final address.
    const url = new URL(path, activeGrant.base);
    if (!url.href.startsWith(activeGrant.base.href) || url.hash) throw playbackUnavailable();
    return url.href;
  }

  async function read(path: string, force: boolean): Promise<Response> {
    const { token } = await get(force);
    // A network failure, a timeout and an abort by `close` all end as the same error.
    return fetcher(resource(path), {
      ...PRIVATE_REQUEST,
      headers: { Authorization: `Bearer ${token}` },
      signal: AbortSignal.any([closing.signal, AbortSignal.timeout(READ_TIMEOUT_MS)]),
    }).catch(() => Promise.reject(playbackUnavailable()));
  }

  async function json<Value>(path: string): Promise<Value> {
    let response = await read(path, false);
    // Only a 401 leads to a second attempt with a new grant. A 403 is reported at once.
    if (response.status === 401) response = await read(path, true);
    if (!response.ok) throw isRefusal(response.status) ? playbackDenied() : playbackUnavailable();
    return (await response.json()) as Value;
  }

  function close(): void {
    activeGrant = null;
    closing.abort(new Error('PLAYBACK_CLOSED'));
  }

  return { get, resource, json, close };
}

export type PlaybackAccess = ReturnType<typeof createVistrelPlaybackAccess>;
