/*
 * Keeps one shared state of the connection, from probes of known addresses combined with the
 * browser's link events. Each change passes through one publishing function, which updates the
 * context for incident reports before it updates the store. Probes run every 15 seconds once
 * someone subscribes, and also right after the link comes back or changes.
 */
import { ValueStore } from '../domain/stores/storeProtocol';
import { settings } from '../settings';
import { mergeRendererContext } from './incidents';

/** Whether the internet is reachable, not just the local network. */
export interface ConnectivityState extends LinkInformation {
  online: boolean;
  internetStatus: 'online' | 'local-only' | 'offline' | 'checking';
  linkOnline: boolean;
  /** Local date and time of the last change of `online`. */
  since?: string;
  lastCheckedAt?: string;
}

/** The browser's own estimates. Some browsers provide none. */
interface LinkInformation {
  rtt?: number;
  type?: string;
  saveData?: boolean;
  downLink?: number;
  downLinkMax?: number;
  effectiveType?: string;
}

interface NetworkInformation extends EventTarget {
  rtt?: number;
  type?: string;
  saveData?: boolean;
  downlink?: number;
  downlinkMax?: number;
  effectiveType?: string;
}

const PROBE_TIMEOUT_MS = 4000;
const PROBE_INTERVAL_MS = 15_000;

/**
 * Built while the module loads, so the state can be read before the first subscription. Until a
 * probe ends, `online` is just the browser's estimate.
 */
const store = new ValueStore('Connectivity', initialState());
let runningProbe: Promise<boolean> | null = null;
/**
 * Changes when the browser reports "offline", so that a probe that is still running cannot set the state back to
 * "online".
 */
let probeGeneration = 0;
let isMonitoring = false;

export const getConnectivity = store.getSnapshot;

/** The first subscription starts the monitor, which never stops. */
export function subscribeConnectivity(listener: () => void): () => void {
  const unsubscribe = store.subscribe(listener);
  if (!isMonitoring) startMonitor();
  return unsubscribe;
}

/** Concurrent callers share one probe. */
export function probeConnectivity(): Promise<boolean> {
  runningProbe ??= runProbe();
  return runningProbe;
}

async function runProbe(): Promise<boolean> {
  const generation = ++probeGeneration;
  const isReachable = await reachesInternet();
  // If a probe starts as generation 1 and an "offline" event raises the counter to 2, its result
  // is not published. It must not clear `runningProbe` either, which may already hold a newer
  // probe. Its callers still get the result.
  if (generation === probeGeneration) {
    runningProbe = null;
    applyReachability(isReachable);
  }
  return isReachable;
}

async function reachesInternet(): Promise<boolean> {
  // Addresses are tried in turn and the first response ends the search. With two silent addresses,
  // a probe takes up to 8 seconds before it reports false.
  for (const url of settings.connectivityProbeUrls) {
    const signal = AbortSignal.timeout(PROBE_TIMEOUT_MS);
    // Any response proves the connection. With `no-cors`, the server does not have to allow this page.
    const response = await fetch(url, { mode: 'no-cors', cache: 'no-store', signal }).catch(() => null);
    if (response) return true;
  }
  return false;
}

function applyReachability(isReachable: boolean): void {
  // The link only explains a failed probe: with a link it is "local-only", without one "offline".
  // A successful probe gives "online" whatever the browser says. `since` moves only when `online`
  // flips, so repeated failures keep the time of the first.
  const linkOnline = hasLink();
  const state = getConnectivity();
  const unreachable = linkOnline ? 'local-only' : 'offline';
  publishConnectivity({
    online: isReachable,
    internetStatus: isReachable ? 'online' : unreachable,
    linkOnline,
    lastCheckedAt: new Date().toISOString(),
    since: isReachable === state.online ? state.since : longLocalTime(),
  });
}

function publishConnectivity(changes: Partial<ConnectivityState>): void {
  // Later spreads win, so `changes` overrides both the old state and the browser's fresh
  // estimates.
  const state = { ...getConnectivity(), ...readLinkInformation(), ...changes };
  const {
    online,
    internetStatus,
    linkOnline,
    lastCheckedAt = null,
    rtt = null,
    effectiveType = null,
  } = state;
  mergeRendererContext({
    network: { online, internetStatus, linkOnline, lastCheckedAt, rtt, effectiveType },
  });
  store.setSnapshot(state);
}

function startMonitor(): void {
  isMonitoring = true;
  // The event leaves `online` as it was, because a link does not prove internet access. After a
  // loss the status is "checking" until the probe decides.
  window.addEventListener('online', () => {
    publishConnectivity({
      linkOnline: true,
      internetStatus: getConnectivity().online ? 'online' : 'checking',
    });
    void probeConnectivity();
  });
  window.addEventListener('offline', () => {
    // Both steps are needed: the new number silences the running probe, and clearing the promise
    // lets the next caller start a new probe instead of joining the outdated one.
    probeGeneration += 1;
    runningProbe = null;
    applyReachability(false);
  });
  networkInformation()?.addEventListener('change', () => {
    publishConnectivity({ linkOnline: hasLink() });
    void probeConnectivity();
  });
  setInterval(() => void probeConnectivity(), PROBE_INTERVAL_MS);
  void probeConnectivity();
}

function initialState(): ConnectivityState {
  const online = hasLink();
  const internetStatus = online ? 'checking' : 'offline';
  return { online, internetStatus, linkOnline: online, ...readLinkInformation() };
}

function hasLink(): boolean {
  // Where the browser gives no link state, a link is assumed and the probes decide.
  return globalThis.navigator?.onLine ?? true;
}

function networkInformation(): NetworkInformation | undefined {
  return (globalThis.navigator as { connection?: NetworkInformation } | undefined)?.connection;
}

function readLinkInformation(): LinkInformation {
  const information = networkInformation();
  if (!information) return {};
  const { rtt, type, saveData, downlink, downlinkMax, effectiveType } = information;
  // The browser spells `downlink` in lower case, while the state uses `downLink`, so these two
  // fields are renamed here.
  return { rtt, type, saveData, downLink: downlink, downLinkMax: downlinkMax, effectiveType };
}

function longLocalTime(): string {
  return new Date().toString();
}
