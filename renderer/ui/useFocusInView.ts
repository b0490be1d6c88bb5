import { useEffect } from 'react';

/** Keeps the focused field visible when figures load above it and push it down. */
export function useFocusInView(areFiguresLoaded: boolean): void {
  useEffect(() => {
    if (areFiguresLoaded) document.activeElement?.scrollIntoView({ block: 'nearest' });
  }, [areFiguresLoaded]);
}
