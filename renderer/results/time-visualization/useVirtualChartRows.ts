import { useLayoutEffect, useRef, useState } from 'react';
import { OVERSCAN_ROWS, rowWindow } from './timesChartModel';

const FEWEST_ROWS_FOR_WINDOW = 48;
const FIRST_WINDOW = { start: 0, end: 32 };
const SCROLL_REST_MS = 120;

/** Which rows of a long chart are near enough to the screen to be drawn. */
export function useVirtualChartRows(rowCount: number, rowHeight: number) {
  const viewportRef = useRef<HTMLDivElement>(null);
  const [measured, setMeasured] = useState<{ start: number; end: number } | null>(null);
  const [isScrolling, setScrolling] = useState(false);
  const isWindowed = rowCount >= FEWEST_ROWS_FOR_WINDOW;

  useLayoutEffect(() => {
    const element = viewportRef.current;
    if (!isWindowed || !element) return undefined;
    let frame: number | undefined;
    let rest: ReturnType<typeof setTimeout> | undefined;
    const measure = () => {
      frame = undefined;
      const next = rowWindow(rowCount, rowHeight, sightOf(element));
      // The end runs a block ahead of what is needed, so it may lag by half of one.
      const isNear = (end: number) => Math.abs(end - next.end) < (next.end === rowCount ? 1 : next.block / 2);
      setMeasured((before) => (before?.start === next.start && isNear(before.end) ? before : next));
    };
    const measureSoon = () => void (frame ??= requestAnimationFrame(measure));
    const onScroll = ({ target }: Event) => {
      if (!(target as Node).contains(element)) return;
      setScrolling(true);
      clearTimeout(rest);
      rest = setTimeout(() => setScrolling(false), SCROLL_REST_MS);
      measureSoon();
    };

    measure();
    const sizes = new ResizeObserver(measureSoon);
    sizes.observe(element);
    document.addEventListener('scroll', onScroll, { capture: true, passive: true });
    window.addEventListener('resize', measureSoon);
    return () => {
      sizes.disconnect();
      document.removeEventListener('scroll', onScroll, { capture: true });
      window.removeEventListener('resize', measureSoon);
      if (frame !== undefined) cancelAnimationFrame(frame);
      clearTimeout(rest);
      setScrolling(false);
    };
  }, [isWindowed, rowCount, rowHeight]);

  if (!isWindowed) return { viewportRef, start: 0, end: rowCount, isScrolling: false, isNearEnd: true };
  const valid = measured && measured.start < rowCount ? measured : null;
  const { start, end } = valid ?? FIRST_WINDOW;
  const isNearEnd = valid !== null && end >= rowCount - OVERSCAN_ROWS;
  return { viewportRef, start, end: Math.min(end, rowCount), isScrolling, isNearEnd };
}

/** The part of an element that its scroll parent shows, in pixels from the element's top. */
function sightOf(element: HTMLElement) {
  const { top } = element.getBoundingClientRect();
  const frame = findScrollParent(element)?.getBoundingClientRect() ?? { top: 0, bottom: window.innerHeight };
  return { top: frame.top - top, bottom: frame.bottom - top };
}

function findScrollParent({ parentElement: parent }: HTMLElement): HTMLElement | null {
  if (!parent) return null;
  const scrolls = /auto|scroll|overlay/.test(getComputedStyle(parent).overflowY);
  return scrolls && parent.scrollHeight > parent.clientHeight ? parent : findScrollParent(parent);
}
