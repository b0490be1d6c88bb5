import { useCallback, useState } from 'react';
import type { Size } from './dockPlacement';

/** Measures the element that has the returned ref, in whole pixels. Keeps the last size if the element is removed. */
export function useMeasuredSize(initial: Size) {
  const [size, setSize] = useState(initial);
  const ref = useCallback((element: HTMLElement | null) => {
    if (!element) return;
    const observer = new ResizeObserver(() => {
      const { offsetWidth: width, offsetHeight: height } = element;
      setSize((old) => (old.width === width && old.height === height ? old : { width, height }));
    });
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [size, ref] as const;
}
