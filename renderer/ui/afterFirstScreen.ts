const MAX_DELAY_MS = 2_000;

/** Runs work that can wait until the page has painted its first screen. */
export function afterFirstScreen(work: () => void): void {
  const whenIdle = () =>
    'requestIdleCallback' in window ? requestIdleCallback(work, { timeout: MAX_DELAY_MS }) : setTimeout(work);
  if (!PerformanceObserver.supportedEntryTypes.includes('paint')) return void requestAnimationFrame(whenIdle);

  // Waits until the first frame is visible. Loading anything before that would delay it.
  const observer = new PerformanceObserver(() => {
    observer.disconnect();
    whenIdle();
  });
  observer.observe({ type: 'paint', buffered: true });
}
