import { useRef, useState } from 'react';
import { showErrorToast } from '../toasts/toasts';

/**
 * Returns the result of a slow read, or `nothing` until the read is finished. A new read or `clear` discards the
 * previous result.
 */
export function useNewestRead<Value>(nothing: Value) {
  const [state, setState] = useState({ value: nothing, isReading: false });
  const newest = useRef(0);

  function read(reading: Promise<Value>): void {
    const own = ++newest.current;
    setState({ value: nothing, isReading: true });
    const deliver = (value: Value) => own === newest.current && setState({ value, isReading: false });
    reading.then(deliver, (error: unknown) => {
      if (own === newest.current) showErrorToast(error);
      deliver(nothing);
    });
  }

  function clear(): void {
    newest.current += 1;
    setState({ value: nothing, isReading: false });
  }

  return { ...state, read, clear };
}
