import { useLayoutEffect, useRef, type RefObject } from 'react';

/**
 * Returns a ref to the latest value. Event handlers that are registered only on the first render use it to avoid
 * outdated values.
 */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
