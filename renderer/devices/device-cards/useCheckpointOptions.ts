/*
 * Turns an event's checkpoints into choices for a picker, memoized so that the array keeps its
 * identity until the checkpoints change.
 */
import { useMemo } from 'react';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import type { Choice } from '../../ui/dialogs/ChoiceField';

export function useCheckpointOptions(eventToken: string): Choice[] {
  const { checkpoints } = useEventCheckpoints(eventToken);
  return useMemo(
    () =>
      checkpoints.map(({ checkpoint_token, name }) => ({ value: checkpoint_token ?? '', label: name ?? '' })),
    [checkpoints],
  );
}
