import { useLayoutEffect, useState } from 'react';

/** How high an element is, in whole pixels and kept up to date; null before it is there. */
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
