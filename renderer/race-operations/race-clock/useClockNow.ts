import { useEffect, useState } from 'react';

const SECOND = 1000;

/**
 * Returns the current time, and updates it whenever a clock that started at `startMs` reaches its next full second. A
 * timer that ignored `startMs` would sometimes make the clock skip a second.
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
