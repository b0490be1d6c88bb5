import { useLayoutEffect } from 'react';

/**
 * Sets a CSS variable for the whole page to a length in pixels. The variable is removed when the calling component
 * unmounts.
 */
export function useCssLength(name: `--tvk-${string}`, pixels: number): void {
  useLayoutEffect(() => {
    const { style } = document.documentElement;
    style.setProperty(name, `${pixels}px`);
    return () => void style.removeProperty(name);
  }, [name, pixels]);
}
