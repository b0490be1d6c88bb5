import { useEffect, useState } from 'react';

const DIMMING_DELAY_MS = 2000;

/** True once a dock has been left alone for a while, and false again at once when that ends. */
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
