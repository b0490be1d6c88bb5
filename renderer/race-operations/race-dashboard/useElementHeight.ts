import { useLayoutEffect, useState } from 'react';

/** Returns the current height of an element in whole pixels, or null before it is rendered. */
export function useElementHeight<Element extends HTMLElement>() {
  const [element, ref] = useState<Element | null>(null);
  const [height, setHeight] = useState<number | null>(null);
  useLayoutEffect(() => {
    if (!element) return undefined;
    const measure = () => setHeight(Math.ceil(element.getBoundingClientRect().height));
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, [element]);
  return { ref, height };
}
