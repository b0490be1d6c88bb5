import { useEffect, useState } from 'react';
import { followActivity, neighbourOf, shownKey, type Place, type Rotation } from './activityRotation';

/**
 * Which of the places a screen shows; hand it the same list until they change. With `startsAtFirst` the screen rests
 * on the first place at the start, and whenever its own has left the list.
 */
export function useActivityRotation(places: readonly Place[], { startsAtFirst = false } = {}) {
  const [rotation, setRotation] = useState<Rotation>({ key: null, switchedAt: 0, seenAt: 0 });

  useEffect(() => {
    const follow = () => {
      const now = Date.now();
      setRotation((held) => {
        const [first] = places;
        const isLost = startsAtFirst && first && !places.some(({ key }) => key === held.key);
        return isLost ? { ...held, key: first.key, switchedAt: now } : followActivity(held, places, now);
      });
    };
    follow();
    const timer = setInterval(follow, 1000);
    return () => clearInterval(timer);
  }, [places, startsAtFirst]);

  const key = shownKey(rotation, places);
  function move(step: 1 | -1): void {
    const next = places.length > 1 && neighbourOf(key, places, step);
    if (next) setRotation({ ...rotation, key: next.key, switchedAt: Date.now() });
  }
  return { key, move };
}
