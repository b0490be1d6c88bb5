import { useEffect, useState } from 'react';

const SECOND = 1000;

/**
 * Updates whenever a clock that started at `startMs` reaches its next full second. Otherwise, the clock would sometimes
 * skip a second.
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
