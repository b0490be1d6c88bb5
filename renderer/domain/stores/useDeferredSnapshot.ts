import { startTransition, useEffect, useLayoutEffect, useRef, useState } from 'react';

/**
 * Returns the value to render. During a pause, the returned value does not change. With a delay, it changes at most
 * once per delay, in a low-priority update. Eventually, it is always the newest value.
 */
export function useDeferredSnapshot<Value>(
  value: Value,
  delayMs = 0,
  { pause = false }: { pause?: boolean } = {},
): Value {
  const held = useRef(value);
  useLayoutEffect(() => {
    if (!pause) held.current = value;
  }, [value, pause]);

  const throttled = useThrottled(value, delayMs, pause);
  if (delayMs > 0) return throttled;
  return pause ? held.current : value;
}

function useThrottled<Value>(value: Value, delayMs: number, pause: boolean): Value {
  const [shown, setShown] = useState(value);
  const latest = useRef(value);
  const wasPaused = useRef(pause);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => {
    const showLatest = () => startTransition(() => setShown(() => latest.current));
    const stopTimer = () => {
      clearTimeout(timer.current);
      timer.current = undefined;
    };
    const hasResumed = wasPaused.current && !pause;
    latest.current = value;
    wasPaused.current = pause;

    if (delayMs <= 0 || pause) return stopTimer();
    if (hasResumed) {
      stopTimer();
      return showLatest();
    }
    // A running timer is not extended. When it ends, it shows the newest value.
    if (shown === value || timer.current !== undefined) return;
    timer.current = setTimeout(() => {
      timer.current = undefined;
      showLatest();
    }, delayMs);
  }, [value, shown, delayMs, pause]);

  useEffect(
    () => () => {
      clearTimeout(timer.current);
      timer.current = undefined;
    },
    [],
  );

  return shown;
}
