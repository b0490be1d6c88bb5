import { useEffect } from 'react';

/** Scrolls back to the focused field when the figures that have loaded above it pushed it out of view. */
export function useFocusInView(areFiguresLoaded: boolean): void {
  useEffect(() => {
    if (areFiguresLoaded) document.activeElement?.scrollIntoView({ block: 'nearest' });
  }, [areFiguresLoaded]);
}
