import { useLayoutEffect } from 'react';

/** Sets a CSS variable of the whole page, in pixels, while the calling component is mounted. */
export function useCssLength(name: `--tvk-${string}`, pixels: number): void {
  useLayoutEffect(() => {
    const { style } = document.documentElement;
    style.setProperty(name, `${pixels}px`);
    return () => void style.removeProperty(name);
  }, [name, pixels]);
}
