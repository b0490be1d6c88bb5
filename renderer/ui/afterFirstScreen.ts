const MAX_DELAY_MS = 2_000;

/** Calls `work` after the first paint. For work that is not urgent. */
export function afterFirstScreen(work: () => void): void {
  const whenIdle = () =>
    'requestIdleCallback' in window ? requestIdleCallback(work, { timeout: MAX_DELAY_MS }) : setTimeout(work);
  if (!PerformanceObserver.supportedEntryTypes.includes('paint')) return void requestAnimationFrame(whenIdle);

  // Loading anything earlier would delay the first frame.
  const observer = new PerformanceObserver(() => {
    observer.disconnect();
    whenIdle();
  });
  observer.observe({ type: 'paint', buffered: true });
}
