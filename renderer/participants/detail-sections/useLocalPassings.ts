/*
 * Lays local removals and status changes over a given list of passings. The two returned callbacks
 * record changes by passing token, and the merge runs again only when the list or the changes
 * differ.
 */
import { useCallback, useMemo, useState } from 'react';
import type { Passing } from '../../domain/generated/records';

interface LocalChanges {
  removed: ReadonlySet<string>;
  statuses: ReadonlyMap<string, string>;
}

const NO_CHANGES: LocalChanges = { removed: new Set(), statuses: new Map() };

/** Adds the operator's latest changes to the backend's list, until the backend returns a new list. */
export function useLocalPassings(given: readonly Passing[]) {
  const [changedList, setChangedList] = useState(given);
  const [changes, setChanges] = useState(NO_CHANGES);
  // Compares array identity, not content, so a caller that builds a new array on each render would
  // lose its changes at once. Setting state during render makes React render again before it
  // paints.
  if (changedList !== given) {
    setChangedList(given);
    setChanges(NO_CHANGES);
  }

  const passings = useMemo(() => withLocalChanges(given, changes), [given, changes]);
  const removePassingsLocally = useCallback((tokens: readonly string[]) => {
    setChanges((before) => ({ ...before, removed: new Set([...before.removed, ...tokens]) }));
  }, []);
  const updatePassingsStatusLocally = useCallback((tokens: readonly string[], status: string | null) => {
    setChanges((before) => {
      const statuses = new Map(before.statuses);
      for (const token of tokens) {
        if (status === null) statuses.delete(token);
        else statuses.set(token, status);
      }
      return { ...before, statuses };
    });
  }, []);
  return { passings, removePassingsLocally, updatePassingsStatusLocally };
}

function withLocalChanges(
  given: readonly Passing[],
  { removed, statuses }: LocalChanges,
): readonly Passing[] {
  // With nothing to overlay, the given array itself is returned, so its identity stays stable for
  // memoized consumers.
  if (removed.size === 0 && statuses.size === 0) return given;
  return given.flatMap((passing) => {
    const token = passing.passing_token ?? '';
    if (removed.has(token)) return [];
    const status = statuses.get(token);
    // Copies the passing, because the given list must not be mutated.
    return status === undefined ? passing : { ...passing, status };
  });
}
