import { useLayoutEffect, useRef, type RefObject } from 'react';

/** A ref to the latest value, for event handlers that are registered only once. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
