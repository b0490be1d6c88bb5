import { useCallback, useState } from 'react';
import type { Size } from './dockPlacement';

/** The size in whole pixels of the element that gets the answered ref. It stays when the element goes. */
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
