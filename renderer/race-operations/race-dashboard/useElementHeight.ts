/*
 * Measures an element's height before the browser paints, and again whenever a ResizeObserver
 * reports a change.
 */
import { useLayoutEffect, useState } from 'react';

/** In whole pixels. Null before the element is rendered. */
export function useElementHeight<Element extends HTMLElement>() {
  // With a state setter as the ref, mounting or replacing the element renders again and so
  // restarts the effect.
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
