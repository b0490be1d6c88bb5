import { useCallback, useState } from 'react';
import type { Size } from './dockPlacement';

/**
 * Measures an element in whole pixels. The returned ref has to be attached to the element. If the element is removed,
 * its last size is kept.
 */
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
