/** To read the measured values, call `__TVK_RENDERER_PERF__.snapshot()` in the browser's console. */

const MAX_SAMPLES = 20_000;
const LONG_FRAME_MS = 50;

/**
 * Running totals plus a ring of the latest samples. count covers all samples ever added, whereas
 * sampleCount stops at MAX_SAMPLES.
 */
export type PerfMetricSeries = {
  count: number;
  sum: number;
  min: number | null;
  max: number | null;
  last: number | null;
  samples: Float64Array;
  sampleCount: number;
  sampleCursor: number;
};

export type PerfMetricSummary = {
  count: number;
  avg: number | null;
  min: number | null;
  max: number | null;
  p50: number | null;
  p95: number | null;
  p99: number | null;
  last: number | null;
};

type PerfMetricEntry<Series> = {
  count: number;
  errors: number;
  durationMs: Series;
  inputSize: Series;
  outputSize: Series;
};

type PerfRegistry = {
  startedAt: string;
  updatedAt: string;
  resetCount: number;
  /**
   * Keyed by group, then by key.
   */
  metrics: Map<string, Map<string, PerfMetricEntry<PerfMetricSeries>>>;
  frames: { intervalsMs: PerfMetricSeries; longFramesOver50ms: number };
};

export type RendererPerfSnapshot = {
  startedAt: string;
  updatedAt: string;
  resetCount: number;
  metrics: Record<string, Record<string, PerfMetricEntry<PerfMetricSummary>>>;
  frames: { intervalsMs: PerfMetricSummary; longFramesOver50ms: number };
};

/** The registry is stored on the page itself, so that it survives a reload of this module. */
const page = globalThis as typeof globalThis & {
  __TVK_RENDERER_PERF_STATE__?: PerfRegistry;
  __TVK_RENDERER_PERF_LOOP__?: number;
  __TVK_RENDERER_PERF__?: { snapshot: () => RendererPerfSnapshot; reset: () => void };
};

/**
 * Only the difference between two readings is meaningful, because the fallback counts from another
 * starting point.
 */
export function perfNow(): number {
  return typeof performance === 'undefined' ? Date.now() : performance.now();
}

/**
 * The entry's count rises on each call, even without any measured value, so it can be higher than
 * the counts of its three series.
 */
export function recordPerfMetric(run: {
  group?: string;
  key?: string;
  durationMs?: number | null;
  inputSize?: number | null;
  outputSize?: number | null;
  error?: boolean;
}): void {
  const registry = currentRegistry();
  registry.updatedAt = new Date().toISOString();

  const entry = metricEntry(registry, run.group ?? 'renderer', run.key ?? 'UNKNOWN');
  entry.count += 1;
  if (run.error) entry.errors += 1;
  addMetricSample(entry.durationMs, run.durationMs);
  addMetricSample(entry.inputSize, run.inputSize);
  addMetricSample(entry.outputSize, run.outputSize);
}

/** Records the duration even if the calculation fails. */
export function measured<Result>(
  run: { group: string; key: string; inputSize: number; outputSize?: (result: Result) => number },
  calculate: () => Result,
): Result {
  // outputSize is a function here but a number in recordPerfMetric, so it is taken out before the
  // rest is passed on.
  const { outputSize, ...metric } = run;
  const start = perfNow();
  try {
    const result = calculate();
    // The duration is read before outputSize is called, so finding the size is not timed. If
    // calculate returns a promise, only the time until it returns is measured.
    recordPerfMetric({ ...metric, durationMs: perfNow() - start, outputSize: outputSize?.(result) });
    return result;
  } catch (error) {
    recordPerfMetric({ ...metric, durationMs: perfNow() - start, error: true });
    throw error;
  }
}

function metricEntry(registry: PerfRegistry, group: string, key: string): PerfMetricEntry<PerfMetricSeries> {
  const entries = registry.metrics.get(group) ?? new Map<string, PerfMetricEntry<PerfMetricSeries>>();
  registry.metrics.set(group, entries);

  const entry = entries.get(key) ?? {
    count: 0,
    errors: 0,
    durationMs: newSeries(),
    inputSize: newSeries(),
    outputSize: newSeries(),
  };
  entries.set(key, entry);
  return entry;
}

/**
 * Each series reserves all its samples at once: 20,000 numbers of 8 bytes make 160,000 bytes. An
 * entry has three series, so each new key costs 480,000 bytes.
 */
function newSeries(): PerfMetricSeries {
  const samples = new Float64Array(MAX_SAMPLES);
  return { count: 0, sum: 0, min: null, max: null, last: null, samples, sampleCount: 0, sampleCursor: 0 };
}

function addMetricSample(series: PerfMetricSeries, value: number | null | undefined): void {
  // Missing, NaN and infinite values are skipped, since a single NaN would spoil the sum for good.
  if (typeof value !== 'number' || !Number.isFinite(value)) return;
  series.count += 1;
  series.sum += value;
  series.min = Math.min(series.min ?? value, value);
  series.max = Math.max(series.max ?? value, value);
  series.last = value;
  // Once the ring is full, the oldest sample is overwritten: cursor 20,000 maps to slot 0 again.
  series.samples[series.sampleCursor % MAX_SAMPLES] = value;
  series.sampleCursor += 1;
  series.sampleCount = Math.min(series.sampleCount + 1, MAX_SAMPLES);
}

/** The percentiles cover only the latest samples. The other values cover all samples. */
function summarizeMetricSeries(series: PerfMetricSeries | null | undefined): PerfMetricSummary {
  if (!series?.count) {
    return { count: 0, avg: null, min: null, max: null, p50: null, p95: null, p99: null, last: null };
  }
  // slice copies the used part, so sorting leaves the order of the ring intact and unused zeros do
  // not count. A typed array sorts by number without a comparator.
  const sorted = series.samples.slice(0, series.sampleCount).sort();
  // Takes the sample at the rounded-up rank: with 10, 20 and 30, the 50th percentile has rank
  // ceil(1.5) = 2 and gives 20.
  const percentile = (percent: number) =>
    sorted[Math.max(0, Math.ceil((percent / 100) * sorted.length) - 1)] ?? null;
  return {
    count: series.count,
    avg: series.sum / series.count,
    min: series.min,
    max: series.max,
    p50: percentile(50),
    p95: percentile(95),
    p99: percentile(99),
    last: series.last,
  };
}

/**
 * Turns the maps into plain objects and calculates the summaries anew on each call, so a returned
 * snapshot does not change with later metrics.
 */
export function snapshotRendererPerf(): RendererPerfSnapshot {
  const { startedAt, updatedAt, resetCount, metrics, frames } = currentRegistry();
  const groups = [...metrics].map(
    ([group, entries]) =>
      [group, Object.fromEntries([...entries].map(([key, entry]) => [key, summarizeEntry(entry)]))] as const,
  );
  return {
    startedAt,
    updatedAt,
    resetCount,
    metrics: Object.fromEntries(groups),
    frames: {
      intervalsMs: summarizeMetricSeries(frames.intervalsMs),
      longFramesOver50ms: frames.longFramesOver50ms,
    },
  };
}

function summarizeEntry(entry: PerfMetricEntry<PerfMetricSeries>): PerfMetricEntry<PerfMetricSummary> {
  return {
    count: entry.count,
    errors: entry.errors,
    durationMs: summarizeMetricSeries(entry.durationMs),
    inputSize: summarizeMetricSeries(entry.inputSize),
    outputSize: summarizeMetricSeries(entry.outputSize),
  };
}

/**
 * The new registry continues the reset count of the old one. A frame loop that is already running
 * goes on and writes to the new registry, because recordFrame looks it up for each frame.
 */
export function resetPerfMetrics(): void {
  page.__TVK_RENDERER_PERF_STATE__ = newRegistry(currentRegistry().resetCount + 1);
  startFrameMonitor();
}

function currentRegistry(): PerfRegistry {
  page.__TVK_RENDERER_PERF_STATE__ ??= newRegistry(0);
  return page.__TVK_RENDERER_PERF_STATE__;
}

function newRegistry(resetCount: number): PerfRegistry {
  const now = new Date().toISOString();
  const frames = { intervalsMs: newSeries(), longFramesOver50ms: 0 };
  return { startedAt: now, updatedAt: now, resetCount, metrics: new Map(), frames };
}

/** Has no effect if the measurement is already running. */
export function startFrameMonitor(): void {
  // The handle is on the page, so a reloaded module finds the running loop and does not start a
  // second one, which would count frames twice.
  if (typeof requestAnimationFrame !== 'function' || page.__TVK_RENDERER_PERF_LOOP__ !== undefined) return;

  let previousFrame: number | null = null;
  const onFrame = (time: number) => {
    // The first frame has no predecessor, so it gives no interval.
    if (previousFrame !== null) recordFrame(time - previousFrame);
    previousFrame = time;
    page.__TVK_RENDERER_PERF_LOOP__ = requestAnimationFrame(onFrame);
  };
  page.__TVK_RENDERER_PERF_LOOP__ = requestAnimationFrame(onFrame);
}

function recordFrame(intervalMs: number): void {
  const registry = currentRegistry();
  registry.updatedAt = new Date().toISOString();
  addMetricSample(registry.frames.intervalsMs, intervalMs);
  // An interval of exactly 50 ms is not long.
  if (intervalMs > LONG_FRAME_MS) registry.frames.longFramesOver50ms += 1;
}

/**
 * Only the word true may have outer spaces or capitals. The string '1' must match exactly.
 */
export function isTruthyFlag(value: unknown): boolean {
  if (value === true || value === 1 || value === '1') return true;
  return typeof value === 'string' && value.trim().toLowerCase() === 'true';
}

page.__TVK_RENDERER_PERF__ = { snapshot: snapshotRendererPerf, reset: resetPerfMetrics };
startFrameMonitor();
