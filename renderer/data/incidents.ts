import { desktopBridge } from './desktopBridge';

type Details = Record<string, unknown>;

const MERGE_PUSH_SPACING = 1000;

// Errors are kept weakly: remembering a report must not keep its error alive.
const reports = new WeakMap<object, Promise<string | null>>();

/**
 * Tells the main process that something went wrong in the page; answers the incident code,
 * or null when it was not recorded. An error object is reported once, however often it is caught.
 */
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

/** Answers of the backend are objects without a text form of their own. */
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
/** On a clock that nobody sets. */
let lastPushAt = -Infinity;
let pendingPush: ReturnType<typeof setTimeout> | undefined;

/** Lays members over the context that travels with every incident, and sends it soon. */
export function mergeRendererContext(members: Details): void {
  context = { ...context, ...members };
  if (pendingPush !== undefined) return;

  const delay = Math.max(0, MERGE_PUSH_SPACING - (performance.now() - lastPushAt));
  pendingPush = setTimeout(() => {
    pendingPush = undefined;
    pushRendererContext();
  }, delay);
}

/** Sends the page's diagnostic context to the main process now. */
export function pushRendererContext(): void {
  lastPushAt = performance.now();
  desktopBridge?.updateDiagnosticContext({
    ...context,
    route: currentRoute(),
    navigatorOnline: navigator.onLine,
    visibility: document.visibilityState,
    memory: memoryFigures(),
    contextCapturedAt: new Date().toISOString(),
  });
}

interface MemoryFigures {
  usedJSHeapSize?: number;
  totalJSHeapSize?: number;
  jsHeapSizeLimit?: number;
}

function memoryFigures() {
  const { memory } = performance as { memory?: MemoryFigures };
  if (!memory) return null;
  return {
    usedJSHeapSize: memory.usedJSHeapSize ?? null,
    totalJSHeapSize: memory.totalJSHeapSize ?? null,
    jsHeapSizeLimit: memory.jsHeapSizeLimit ?? null,
  };
}
