import { activeReadModelVersion, cloudReadModelStatus } from '../../domain/contracts/readModels';

const REFRESH_MS = 450;
const ASK_AGAIN_MS = 350;
const PATIENCE_MS = 15_000;

/** Keeps refreshing while a change is under way, never twice at once. */
export async function refreshingDuring<Result>(
  refresh: () => Promise<unknown>,
  change: () => Promise<Result>,
): Promise<Result> {
  let running: Promise<unknown> | null = null;
  const tick = () => void (running ??= refresh().finally(() => (running = null)));
  tick();
  const timer = setInterval(tick, REFRESH_MS);
  return change().finally(() => clearInterval(timer));
}

/** A cloud that builds its results after it has answered is asked until they are newer than those shown before. */
export async function waitForCloudReadModel(before: unknown, read: () => Promise<unknown>): Promise<void> {
  if (cloudReadModelStatus(before) === null) return;
  const minimum = activeReadModelVersion(before) ?? -Infinity;
  const deadline = Date.now() + PATIENCE_MS;
  for (;;) {
    const detail = await read();
    const status = cloudReadModelStatus(detail);
    const isNewer = status === 'ready' && (activeReadModelVersion(detail) ?? -Infinity) > minimum;
    if (isNewer || status === null || status === 'failed' || Date.now() >= deadline) return;
    await new Promise((resolve) => setTimeout(resolve, ASK_AGAIN_MS));
  }
}
