import { useEffect, useState } from 'react';
import { followActivity, neighbourOf, shownKey, type RotationItem, type Rotation } from './activityRotation';

/**
 * Pass the same `items` array until an item changes. If `startsAtFirst` is true, the screen starts with the first item,
 * and returns to it if the current item is removed.
 */
export function useActivityRotation(items: readonly RotationItem[], { startsAtFirst = false } = {}) {
  const [rotation, setRotation] = useState<Rotation>({ key: null, switchedAt: 0, seenAt: 0 });

  useEffect(() => {
    const follow = () => {
      const now = Date.now();
      setRotation((previous) => {
        const [first] = items;
        const isRemoved = startsAtFirst && first && !items.some(({ key }) => key === previous.key);
        return isRemoved
          ? { ...previous, key: first.key, switchedAt: now }
          : followActivity(previous, items, now);
      });
    };
    follow();
    const timer = setInterval(follow, 1000);
    return () => clearInterval(timer);
  }, [items, startsAtFirst]);

  const key = shownKey(rotation, items);
  function move(step: 1 | -1): void {
    const next = items.length > 1 && neighbourOf(key, items, step);
    if (next) setRotation({ ...rotation, key: next.key, switchedAt: Date.now() });
  }
  return { key, move };
}
