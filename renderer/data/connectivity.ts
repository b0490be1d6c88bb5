import { ValueStore } from '../domain/stores/storeProtocol';
import { settings } from '../settings';
import { mergeRendererContext } from './incidents';

/** Whether the internet is there, which is more than a network link. Each change publishes a new record. */
export interface ConnectivityState extends LinkInformation {
  /** The last probe reached the internet. */
  online: boolean;
  internetStatus: 'online' | 'local-only' | 'offline' | 'checking';
  linkOnline: boolean;
  /** When `online` last changed, as a long local text. */
  since?: string;
  lastCheckedAt?: string;
}

/** The browser's own estimates; absent where it makes none. */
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

const PROBE_LIMIT = 4000;
const PROBE_INTERVAL = 15_000;

const store = new ValueStore('Connectivity', initialState());
let runningProbe: Promise<boolean> | null = null;
/** A probe that an "offline" notice has overtaken must not bring the state back to "online". */
let probeGeneration = 0;
let isMonitoring = false;

export const getConnectivity = store.getSnapshot;

/** Calls the listener after every change; the first one starts the monitor, which then never stops. */
export function subscribeConnectivity(listener: () => void): () => void {
  const unsubscribe = store.subscribe(listener);
  if (!isMonitoring) startMonitor();
  return unsubscribe;
}

/** Asks whether the internet can be reached; whoever asks meanwhile shares the answer. */
export function probeConnectivity(): Promise<boolean> {
  runningProbe ??= runProbe();
  return runningProbe;
}

async function runProbe(): Promise<boolean> {
  const generation = ++probeGeneration;
  const isReachable = await reachesInternet();
  if (generation === probeGeneration) {
    runningProbe = null;
    applyReachability(isReachable);
  }
  return isReachable;
}

async function reachesInternet(): Promise<boolean> {
  for (const url of settings.connectivityProbeUrls) {
    const signal = AbortSignal.timeout(PROBE_LIMIT);
    // Only that an answer comes counts, so the page need not be allowed to read it.
    const answer = await fetch(url, { mode: 'no-cors', cache: 'no-store', signal }).catch(() => null);
    if (answer) return true;
  }
  return false;
}

function applyReachability(isReachable: boolean): void {
  const linkOnline = hasLink();
  const state = getConnectivity();
  const unreachable = linkOnline ? 'local-only' : 'offline';
  publish({
    online: isReachable,
    internetStatus: isReachable ? 'online' : unreachable,
    linkOnline,
    lastCheckedAt: new Date().toISOString(),
    since: isReachable === state.online ? state.since : longLocalTime(),
  });
}

function publish(changes: Partial<ConnectivityState>): void {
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
  window.addEventListener('online', () => {
    publish({ linkOnline: true, internetStatus: getConnectivity().online ? 'online' : 'checking' });
    void probeConnectivity();
  });
  window.addEventListener('offline', () => {
    probeGeneration += 1;
    runningProbe = null;
    applyReachability(false);
  });
  networkInformation()?.addEventListener('change', () => {
    publish({ linkOnline: hasLink() });
    void probeConnectivity();
  });
  setInterval(() => void probeConnectivity(), PROBE_INTERVAL);
  void probeConnectivity();
}

function initialState(): ConnectivityState {
  const online = hasLink();
  const internetStatus = online ? 'checking' : 'offline';
  return { online, internetStatus, linkOnline: online, ...readLinkInformation() };
}

function hasLink(): boolean {
  return globalThis.navigator?.onLine ?? true;
}

function networkInformation(): NetworkInformation | undefined {
  return (globalThis.navigator as { connection?: NetworkInformation } | undefined)?.connection;
}

function readLinkInformation(): LinkInformation {
  const information = networkInformation();
  if (!information) return {};
  const { rtt, type, saveData, downlink, downlinkMax, effectiveType } = information;
  return { rtt, type, saveData, downLink: downlink, downLinkMax: downlinkMax, effectiveType };
}

function longLocalTime(): string {
  return new Date().toString();
}
