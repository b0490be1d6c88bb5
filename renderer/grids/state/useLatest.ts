import { useLayoutEffect, useRef, type RefObject } from 'react';

/** A ref to the value of the last render, for handlers that are registered only once. */
export function useLatest<Value>(value: Value): RefObject<Value> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
