import { useEffect, useState } from 'react';

const SECOND = 1000;

/**
 * The time, renewed each time a clock that runs since `startMs` turns to its next second. A clock renewed by a free
 * running timer would now and then skip a second.
 */
export function useClockNow(startMs = 0): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const tick = () => {
      const current = Date.now();
      setNow(current);
      const intoSecond = (((current - startMs) % SECOND) + SECOND) % SECOND;
      timer = setTimeout(tick, SECOND - intoSecond);
    };
    tick();
    return () => clearTimeout(timer);
  }, [startMs]);
  return now;
}
