import { useLayoutEffect, type RefObject } from 'react';

const VARIABLE = '--tvk-header-height';

/** Tells the rest of the page how tall the header is; everything else stands below it. */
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
