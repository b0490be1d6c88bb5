import { activeReadModelVersion, cloudReadModelStatus } from '../../domain/contracts/readModels';

const REFRESH_INTERVAL_MS = 450;
const POLL_INTERVAL_MS = 350;
const TIMEOUT_MS = 15_000;

/** Calls `refresh` repeatedly until the change is complete, but never twice at once. */
export async function refreshingDuring<Result>(
  refresh: () => Promise<unknown>,
  change: () => Promise<Result>,
): Promise<Result> {
  let running: Promise<unknown> | null = null;
  const tick = () => void (running ??= refresh().finally(() => (running = null)));
  tick();
  const timer = setInterval(tick, REFRESH_INTERVAL_MS);
  return change().finally(() => clearInterval(timer));
}

/**
 * Waits for results newer than `before`. The cloud may update its results some time after it has confirmed a change.
 */
export async function waitForCloudReadModel(before: unknown, read: () => Promise<unknown>): Promise<void> {
  if (cloudReadModelStatus(before) === null) return;
  const minimum = activeReadModelVersion(before) ?? -Infinity;
  const deadline = Date.now() + TIMEOUT_MS;
  for (;;) {
    const detail = await read();
    const status = cloudReadModelStatus(detail);
    const isNewer = status === 'ready' && (activeReadModelVersion(detail) ?? -Infinity) > minimum;
    if (isNewer || status === null || status === 'failed' || Date.now() >= deadline) return;
    await new Promise((resolve) => setTimeout(resolve, POLL_INTERVAL_MS));
  }
}
