import { useEffect, useState } from 'react';

const DIMMING_DELAY_MS = 2000;

/** Whether a dock has been unused long enough to be dimmed. */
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
