import { useLayoutEffect } from 'react';

/** Sets a CSS variable on the whole page to a length in pixels while the caller is mounted. */
export function usePublishedLength(name: `--tvk-${string}`, pixels: number): void {
  useLayoutEffect(() => {
    const { style } = document.documentElement;
    style.setProperty(name, `${pixels}px`);
    return () => void style.removeProperty(name);
  }, [name, pixels]);
}
