const LATEST_MS = 2_000;

/** Does work that nobody waits for once the page has drawn what the operator needs. */
export function afterFirstScreen(work: () => void): void {
  requestAnimationFrame(() => {
    if ('requestIdleCallback' in window) requestIdleCallback(work, { timeout: LATEST_MS });
    else setTimeout(work);
  });
}
