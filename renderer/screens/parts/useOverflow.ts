import { useMeasuredSize } from '../../ui/docks/useMeasuredSize';

const UNMEASURED = { width: 0, height: 0 };

/** Returns how many pixels the content is taller than the viewport, with the refs for both elements. */
export function useOverflow() {
  const [viewport, viewportRef] = useMeasuredSize(UNMEASURED);
  const [content, contentRef] = useMeasuredSize(UNMEASURED);
  const overflow = content.height - viewport.height;
  // Both heights are rounded, so a difference of one pixel does not count.
  return { distance: overflow > 1 ? overflow : 0, viewportRef, contentRef };
}

/** Returns how long a list takes to scroll. */
export const scrollSeconds = (distance: number, pixelsPerSecond: number, minSeconds: number) =>
  distance > 0 ? Math.max(minSeconds, Math.round(distance / pixelsPerSecond)) : 0;

/** Returns the CSS variables for a list that scrolls by CSS animation. */
export const scrollVariables = (distance: number, seconds: number) => ({
  '--scroll-distance': `${-distance}px`,
  '--scroll-duration': `${seconds}s`,
});
