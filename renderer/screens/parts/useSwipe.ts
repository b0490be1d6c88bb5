import useMediaQuery from '@mui/material/useMediaQuery';
import { useRef, type TouchEvent } from 'react';

/** Whether this is a small touch screen, where people scroll lists and turn pages by hand. */
export const useTouchLayout = () =>
  useMediaQuery('(max-width: 900px) and (pointer: coarse)', { noSsr: true });

/** Returns 1 (next page) for a swipe to the left, and -1 (previous page) for a swipe to the right. */
export function swipeStep(dx: number, dy: number): 1 | -1 | null {
  if (Math.abs(dx) < 50 || Math.abs(dx) < 1.2 * Math.abs(dy)) return null;
  return dx < 0 ? 1 : -1;
}

/** Returns no props on larger displays. */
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
