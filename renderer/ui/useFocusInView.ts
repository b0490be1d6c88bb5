import { useEffect } from 'react';

/** Scrolls to the focused field after the figures above it have loaded and pushed it down. */
export function useFocusInView(areFiguresLoaded: boolean): void {
  useEffect(() => {
    if (areFiguresLoaded) document.activeElement?.scrollIntoView({ block: 'nearest' });
  }, [areFiguresLoaded]);
}
