import { useEffect } from 'react';

/** Scrolls to the focused field after the figures above it have loaded, because they push the field down. */
export function useFocusInView(areFiguresLoaded: boolean): void {
  useEffect(() => {
    if (areFiguresLoaded) document.activeElement?.scrollIntoView({ block: 'nearest' });
  }, [areFiguresLoaded]);
}
