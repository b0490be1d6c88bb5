import useMediaQuery from '@mui/material/useMediaQuery';
import { useRef, type TouchEvent } from 'react';

/** A small touch screen, on which lists are scrolled and pages are turned by hand. */
export const useTouchLayout = () =>
  useMediaQuery('(max-width: 900px) and (pointer: coarse)', { noSsr: true });

/** Returns 1 for a swipe to the left, which moves forward, and null for a touch that is not a swipe. */
export function swipeStep(dx: number, dy: number): 1 | -1 | null {
  if (Math.abs(dx) < 50 || Math.abs(dx) < 1.2 * Math.abs(dy)) return null;
  return dx < 0 ? 1 : -1;
}

/** Returns props for the element that responds to swipes in the touch layout. */
export function useSwipe(onSwipe: (step: 1 | -1) => void) {
  const start = useRef<{ clientX: number; clientY: number } | undefined>(undefined);
  if (!useTouchLayout()) return {};
  return {
    'data-swipes': true,
    onTouchStart: ({ touches }: TouchEvent) => void (start.current = touches[0]),
    onTouchEnd: ({ changedTouches }: TouchEvent) => {
      const [from, to] = [start.current, changedTouches[0]];
      start.current = undefined;
      const step = from && to && swipeStep(to.clientX - from.clientX, to.clientY - from.clientY);
      if (step) onSwipe(step);
    },
  };
}
