import { desktopBridge } from './desktopBridge';

type Details = Record<string, unknown>;

const MIN_PUSH_INTERVAL_MS = 1000;

// Weak references, so that a remembered report does not keep its error in memory.
const reports = new WeakMap<object, Promise<string | null>>();

/** Returns the incident code, or null if it was not recorded. Each error object is reported only once. */
export function reportRendererIncident(
  kind: string,
  error: unknown,
  extraFields: Details = {},
  fatal = true,
): Promise<string | null> {
  const known = isObject(error) ? reports.get(error) : undefined;
  if (known) return known;

  const details = {
    error: describeError(error),
    ...extraFields,
    route: currentRoute(),
    rendererContext: context,
  };
  const report = sendReport({ kind, details, fatal });
  if (isObject(error)) reports.set(error, report);
  return report;
}

async function sendReport(incident: { kind: string; details: Details; fatal: boolean }) {
  return (await desktopBridge?.reportDiagnosticEvent(incident)) ?? null;
}

function describeError(error: unknown): Details {
  if (error instanceof Error) {
    return { name: error.name, message: error.message, stack: error.stack ?? null };
  }
  if (!isObject(error)) return { value: String(error) };

  const { name, message, stack } = error as { name?: unknown; message?: unknown; stack?: unknown };
  return {
    name: name == null ? null : textOf(name),
    message: textOf(message ?? error),
    stack: stack == null ? null : textOf(stack),
    type: error.constructor?.name || 'Object',
  };
}

/** Some thrown objects cannot be converted to a string, such as errors in the backend's responses. */
function textOf(value: unknown): string {
  try {
    return String(value);
  } catch {
    return Object.prototype.toString.call(value);
  }
}

function isObject(value: unknown): value is object {
  return typeof value === 'object' && value !== null;
}

function currentRoute(): string | null {
  return globalThis.location?.pathname ?? null;
}

let context: Details = {};
/** Monotonic time, so that changes to the computer's clock have no effect. */
let lastPushAt = -Infinity;
let pendingPush: ReturnType<typeof setTimeout> | undefined;

export function mergeRendererContext(members: Details): void {
  context = { ...context, ...members };
  if (pendingPush !== undefined) return;

  const delay = Math.max(0, MIN_PUSH_INTERVAL_MS - (performance.now() - lastPushAt));
  pendingPush = setTimeout(() => {
    pendingPush = undefined;
    pushRendererContext();
  }, delay);
}

export function pushRendererContext(): void {
  lastPushAt = performance.now();
  desktopBridge?.updateDiagnosticContext({
    ...context,
    route: currentRoute(),
    navigatorOnline: navigator.onLine,
    visibility: document.visibilityState,
    memory: memoryUsage(),
    contextCapturedAt: new Date().toISOString(),
  });
}

interface MemoryUsage {
  usedJSHeapSize?: number;
  totalJSHeapSize?: number;
  jsHeapSizeLimit?: number;
}

function memoryUsage() {
  const { memory } = performance as { memory?: MemoryUsage };
  if (!memory) return null;
  return {
    usedJSHeapSize: memory.usedJSHeapSize ?? null,
    totalJSHeapSize: memory.totalJSHeapSize ?? null,
    jsHeapSizeLimit: memory.jsHeapSizeLimit ?? null,
  };
}
