import { useLayoutEffect, type RefObject } from 'react';

const VARIABLE = '--tvk-header-height';

/** Publishes the header's height as a CSS variable. The rest of the page starts below the header. */
export function useHeaderHeight(header: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = header.current!;
    const { style } = document.documentElement;
    const before = style.getPropertyValue(VARIABLE);

    const measure = () => {
      const height = Math.ceil(element.getBoundingClientRect().height);
      if (height > 0) style.setProperty(VARIABLE, `${height}px`);
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => {
      observer.disconnect();
      if (before) style.setProperty(VARIABLE, before);
      else style.removeProperty(VARIABLE);
    };
  }, [header]);
}
