import { useLayoutEffect } from 'react';

/** Tells the style sheets of the whole page a length in pixels, for as long as the caller is there. */
export function usePublishedLength(name: `--tvk-${string}`, pixels: number): void {
  useLayoutEffect(() => {
    const { style } = document.documentElement;
    style.setProperty(name, `${pixels}px`);
    return () => void style.removeProperty(name);
  }, [name, pixels]);
}
