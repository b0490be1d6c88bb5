import { isThisComputer, STAND_IN_ORIGIN } from '../service/vistrelAddresses';
import { PRIVATE_REQUEST } from '../service/vistrelClient';
import type { VistrelPlaybackGrant } from '../service/vistrelRecords';

const LONGEST_GRANT_MS = 300_000;
const RENEW_BEFORE_MS = 45_000;
const READ_TIMEOUT_MS = 10_000;

interface HeldGrant {
  base: URL;
  token: string;
  /** By this computer's clock. The service's clock is used only to compute how long the grant is valid. */
  endsAt: number;
}

export const playbackUnavailable = () => new Error('VISTREL_PLAYBACK_UNAVAILABLE');
export const playbackDenied = () => new Error('VISTREL_PLAYBACK_DENIED');
export const isRefusal = (status: number | undefined) => status === 401 || status === 403;

/** Keeps a valid grant for one recording. Its token is never sent outside the recording's folder. */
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
  let held: HeldGrant | null = null;
  let renewal: Promise<HeldGrant> | null = null;

  function isFolderOfRecording(base: URL): boolean {
    const isOwnHost = base.origin === new URL(page).origin && isThisComputer(base);
    const isTrusted = base.protocol === 'https:' || isOwnHost || base.origin === standInOrigin;
    return (
      isTrusted && base.href === base.origin + base.pathname && base.pathname.endsWith(`/${recordingId}/`)
    );
  }

  async function renew(): Promise<HeldGrant> {
    const grant = await requestGrant();
    closing.signal.throwIfAborted();
    const base = URL.canParse(grant.baseUrl, page) ? new URL(grant.baseUrl, page) : null;
    const validity = Date.parse(grant.expiresAt) - Date.parse(grant.serverTime);
    const isSound =
      grant.recordingId === recordingId && grant.token && validity > 0 && validity <= LONGEST_GRANT_MS;
    if (!isSound || !base || !isFolderOfRecording(base)) throw playbackUnavailable();
    if (held && held.base.href !== base.href) throw playbackUnavailable();
    held = { base, token: grant.token, endsAt: Date.now() + validity };
    return held;
  }

  async function get(force = false): Promise<HeldGrant> {
    closing.signal.throwIfAborted();
    if (!force && held && held.endsAt - Date.now() > RENEW_BEFORE_MS) return held;
    renewal ??= renew().finally(() => (renewal = null));
    return renewal;
  }

  function resource(path: string): string {
    if (!held || !URL.canParse(path, held.base)) throw playbackUnavailable();
    const url = new URL(path, held.base);
    if (!url.href.startsWith(held.base.href) || url.hash) throw playbackUnavailable();
    return url.href;
  }

  async function read(path: string, force: boolean): Promise<Response> {
    const { token } = await get(force);
    return fetcher(resource(path), {
      ...PRIVATE_REQUEST,
      headers: { Authorization: `Bearer ${token}` },
      signal: AbortSignal.any([closing.signal, AbortSignal.timeout(READ_TIMEOUT_MS)]),
    }).catch(() => Promise.reject(playbackUnavailable()));
  }

  async function json<Value>(path: string): Promise<Value> {
    let response = await read(path, false);
    if (response.status === 401) response = await read(path, true);
    if (!response.ok) throw isRefusal(response.status) ? playbackDenied() : playbackUnavailable();
    return (await response.json()) as Value;
  }

  function close(): void {
    held = null;
    closing.abort(new Error('PLAYBACK_CLOSED'));
  }

  return { get, resource, json, close };
}

export type PlaybackAccess = ReturnType<typeof createVistrelPlaybackAccess>;
