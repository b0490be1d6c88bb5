import { useLayoutEffect, useRef, useState } from 'react';
import { OVERSCAN_ROWS, rowWindow } from './timesChartModel';

const MIN_ROWS_FOR_VIRTUALIZATION = 48;
const INITIAL_WINDOW = { startIndex: 0, endIndex: 32 };
const SCROLL_END_DELAY_MS = 120;

/** Returns the rows in or near the visible area. */
export function useVirtualChartRows(rowCount: number, rowHeight: number) {
  const viewportRef = useRef<HTMLDivElement>(null);
  const [measured, setMeasured] = useState<{ startIndex: number; endIndex: number } | null>(null);
  const [isScrolling, setScrolling] = useState(false);
  const virtualizationEnabled = rowCount >= MIN_ROWS_FOR_VIRTUALIZATION;

  useLayoutEffect(() => {
    const element = viewportRef.current;
    if (!virtualizationEnabled || !element) return undefined;
    let frame: number | undefined;
    let scrollEndTimer: ReturnType<typeof setTimeout> | undefined;
    const measure = () => {
      frame = undefined;
      const next = rowWindow(rowCount, rowHeight, visiblePart(element));
      // `endIndex` is one block ahead of the visible rows. It is updated only when it is wrong by half a block.
      const isNear = (endIndex: number) =>
        Math.abs(endIndex - next.endIndex) < (next.endIndex === rowCount ? 1 : next.block / 2);
      setMeasured((previous) =>
        previous?.startIndex === next.startIndex && isNear(previous.endIndex) ? previous : next,
      );
    };
    const measureSoon = () => void (frame ??= requestAnimationFrame(measure));
    const onScroll = ({ target }: Event) => {
      if (!(target as Node).contains(element)) return;
      setScrolling(true);
      clearTimeout(scrollEndTimer);
      scrollEndTimer = setTimeout(() => setScrolling(false), SCROLL_END_DELAY_MS);
      measureSoon();
    };

    measure();
    const observer = new ResizeObserver(measureSoon);
    observer.observe(element);
    document.addEventListener('scroll', onScroll, { capture: true, passive: true });
    window.addEventListener('resize', measureSoon);
    return () => {
      observer.disconnect();
      document.removeEventListener('scroll', onScroll, { capture: true });
      window.removeEventListener('resize', measureSoon);
      if (frame !== undefined) cancelAnimationFrame(frame);
      clearTimeout(scrollEndTimer);
      setScrolling(false);
    };
  }, [virtualizationEnabled, rowCount, rowHeight]);

  if (!virtualizationEnabled)
    return { viewportRef, startIndex: 0, endIndex: rowCount, isScrolling: false, isNearEnd: true };
  const valid = measured && measured.startIndex < rowCount ? measured : null;
  const { startIndex, endIndex } = valid ?? INITIAL_WINDOW;
  const isNearEnd = valid !== null && endIndex >= rowCount - OVERSCAN_ROWS;
  return { viewportRef, startIndex, endIndex: Math.min(endIndex, rowCount), isScrolling, isNearEnd };
}

/** In pixels from the top edge of the element. */
function visiblePart(element: HTMLElement) {
  const { top } = element.getBoundingClientRect();
  const frame = findScrollParent(element)?.getBoundingClientRect() ?? { top: 0, bottom: window.innerHeight };
  return { top: frame.top - top, bottom: frame.bottom - top };
}

function findScrollParent({ parentElement: parent }: HTMLElement): HTMLElement | null {
  if (!parent) return null;
  const scrolls = /auto|scroll|overlay/.test(getComputedStyle(parent).overflowY);
  return scrolls && parent.scrollHeight > parent.clientHeight ? parent : findScrollParent(parent);
}
