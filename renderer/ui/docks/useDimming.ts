import { useEffect, useState } from 'react';

const DIMMING_DELAY_MS = 2000;

/** Whether to dim a dock that has not been used for some time. */
export function useDimming(isLeftAlone: boolean): boolean {
  const [hasWaited, setHasWaited] = useState(false);
  useEffect(() => {
    if (!isLeftAlone) return;
    const timer = setTimeout(() => setHasWaited(true), DIMMING_DELAY_MS);
    return () => {
      clearTimeout(timer);
      setHasWaited(false);
    };
  }, [isLeftAlone]);
  return isLeftAlone && hasWaited;
}
