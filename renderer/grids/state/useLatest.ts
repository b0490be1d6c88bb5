import { useLayoutEffect, useRef, type RefObject } from 'react';

/** What the last render held, for handlers that are registered once. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
