import { useLayoutEffect, useRef, type RefObject } from 'react';

/** Event handlers that are registered only on the first render use this ref to avoid outdated values. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
