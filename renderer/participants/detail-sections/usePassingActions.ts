import type { Passing } from '../../domain/generated/records';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { usePassingMutations, type PassingsChange } from '../actions/usePassingMutations';
import { passingEventsOf } from './passingEventsOf';
import { useLocalPassings } from './useLocalPassings';

export interface PassingActionsInput {
  event_token: string;
  participant_token: string;
  /** As the backend answers them. */
  passings: readonly Passing[];
  refetchRaceResults?: (() => unknown) | null;
  refetchParticipantDetails?: (() => unknown) | null;
  refetchParticipantPassings?: (() => unknown) | null;
}

/** What the operator can do to a participant's passings. What the backend refuses changes nothing here. */
export function usePassingActions(input: PassingActionsInput) {
  const { event_token, participant_token } = input;
  const { passings, removePassingsLocally, updatePassingsStatusLocally } = useLocalPassings(input.passings);

  /** A new status shows at once, until the backend's own list tells it. */
  async function follow({ tokens, affected, status }: PassingsChange, send: () => Promise<boolean>) {
    if (status) updatePassingsStatusLocally(tokens, status);
    const isDone = await send();
    if (isDone) {
      if (!status) removePassingsLocally(tokens);
      passingEventsOf(affected).forEach(emitPassingEvent);
    }
    const stale = isDone ? [input.refetchParticipantDetails, input.refetchRaceResults] : [];
    await settled(...stale, input.refetchParticipantPassings);
    if (status) updatePassingsStatusLocally(tokens, null);
    return isDone;
  }

  return {
    /** With what was done to them and the backend has not told yet. */
    passings,
    ...usePassingMutations({
      event_token,
      participant_token,
      passings,
      deletedText: 'Passings deleted',
      follow,
    }),
  };
}

async function settled(...refetches: ((() => unknown) | null | undefined)[]): Promise<void> {
  await Promise.allSettled(refetches.map(async (refetch) => refetch?.()));
}
