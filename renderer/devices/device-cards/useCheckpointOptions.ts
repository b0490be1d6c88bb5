import { useMemo } from 'react';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import type { Choice } from '../../ui/dialogs/ChoiceField';

/** The event's checkpoints, as devices are assigned to them. */
export function useCheckpointOptions(eventToken: string): Choice[] {
  const { checkpoints } = useEventCheckpoints(eventToken);
  return useMemo(
    () =>
      checkpoints.map(({ checkpoint_token, name }) => ({ value: checkpoint_token ?? '', label: name ?? '' })),
    [checkpoints],
  );
}
