import { useMeasuredSize } from '../../ui/docks/useMeasuredSize';

const UNMEASURED = { width: 0, height: 0 };

/** `distance` is the number of pixels by which the content is taller than the viewport. */
export function useOverflow() {
  const [viewport, viewportRef] = useMeasuredSize(UNMEASURED);
  const [content, contentRef] = useMeasuredSize(UNMEASURED);
  const overflow = content.height - viewport.height;
  // Both heights are rounded, so a difference of one pixel is ignored.
  return { distance: overflow > 1 ? overflow : 0, viewportRef, contentRef };
}

export const scrollSeconds = (distance: number, pixelsPerSecond: number, minSeconds: number) =>
  distance > 0 ? Math.max(minSeconds, Math.round(distance / pixelsPerSecond)) : 0;

export const scrollVariables = (distance: number, seconds: number) => ({
  '--scroll-distance': `${-distance}px`,
  '--scroll-duration': `${seconds}s`,
});
