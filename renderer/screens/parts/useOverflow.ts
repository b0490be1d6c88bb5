import { useMeasuredSize } from '../../ui/docks/useMeasuredSize';

const UNMEASURED = { width: 0, height: 0 };

/** By how many pixels the element with `contentRef` is taller than that with `viewportRef`. */
export function useOverflow() {
  const [viewport, viewportRef] = useMeasuredSize(UNMEASURED);
  const [content, contentRef] = useMeasuredSize(UNMEASURED);
  const overflow = content.height - viewport.height;
  // Both heights are rounded.
  return { distance: overflow > 1 ? overflow : 0, viewportRef, contentRef };
}

/** How long a list takes to scroll. */
export const scrollSeconds = (distance: number, pixelsPerSecond: number, shortest: number) =>
  distance > 0 ? Math.max(shortest, Math.round(distance / pixelsPerSecond)) : 0;

/** For a list whose style sheet moves it. */
export const scrollVariables = (distance: number, seconds: number) => ({
  '--scroll-distance': `${-distance}px`,
  '--scroll-duration': `${seconds}s`,
});
