import { useEffect, useEffectEvent } from 'react';
import { realmChangeStore } from './realmStore';

/** Reports events that were added, changed or deleted through the cloud. */
export function useEventListChanges(onChange: (action: string | null | undefined) => void): void {
  const look = useEffectEvent(() => {
    const change = realmChangeStore.getSnapshot().changes?.find(({ table }) => table === 'events');
    if (change) onChange(change.action);
  });
  useEffect(() => realmChangeStore.subscribe(() => look()), []);
}
