const LATEST_MS = 2_000;

/** Does work that nobody waits for once the page shows what the operator needs. */
export function afterFirstScreen(work: () => void): void {
  const whenIdle = () =>
    'requestIdleCallback' in window ? requestIdleCallback(work, { timeout: LATEST_MS }) : setTimeout(work);
  if (!PerformanceObserver.supportedEntryTypes.includes('paint')) return void requestAnimationFrame(whenIdle);

  // A frame that is drawn is not on the screen yet: whatever loads now would delay it.
  const observer = new PerformanceObserver(() => {
    observer.disconnect();
    whenIdle();
  });
  observer.observe({ type: 'paint', buffered: true });
}
