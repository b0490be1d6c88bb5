/*
 * Connects the passing mutations to the locally adjusted list. Each mutation runs through
 * `follow`, which applies the local change, sends the request, refetches, and then withdraws its
 * temporary status.
 */
import type { Passing } from '../../domain/generated/records';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { usePassingMutations, type PassingsChange } from '../actions/usePassingMutations';
import { passingEventsOf } from './passingEventsOf';
import { useLocalPassings } from './useLocalPassings';

export interface PassingActionsInput {
  event_token: string;
  participant_token: string;
  passings: readonly Passing[];
  refetchRaceResults?: (() => unknown) | null;
  refetchParticipantDetails?: (() => unknown) | null;
  refetchParticipantPassings?: (() => unknown) | null;
}

export function usePassingActions(input: PassingActionsInput) {
  const { event_token, participant_token } = input;
  const { passings, removePassingsLocally, updatePassingsStatusLocally } = useLocalPassings(input.passings);

  /** Shows the new status immediately, before the backend's list contains it. */
  async function follow({ tokens, affected, status }: PassingsChange, send: () => Promise<boolean>) {
    if (status) updatePassingsStatusLocally(tokens, status);
    const isDone = await send();
    if (isDone) {
      // A change without a status is a deletion. Its rows are hidden only after success, so a
      // failed deletion needs no rollback.
      if (!status) removePassingsLocally(tokens);
      passingEventsOf(affected).forEach(emitPassingEvent);
    }
    // After a failure, only the passings are refetched, since details and results did not change.
    const stale = isDone ? [input.refetchParticipantDetails, input.refetchRaceResults] : [];
    await refetchAll(...stale, input.refetchParticipantPassings);
    // Must come after the refetch. Withdrawn earlier, the old status would show again until the
    // new list arrived.
    if (status) updatePassingsStatusLocally(tokens, null);
    return isDone;
  }

  return {
    /** Includes changes that are not in the backend's list yet. */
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

async function refetchAll(...refetches: ((() => unknown) | null | undefined)[]): Promise<void> {
  // The async wrapper turns even a synchronous throw into a rejection, and `allSettled` absorbs
  // it, so one failed refetch does not stop the others.
  await Promise.allSettled(refetches.map(async (refetch) => refetch?.()));
}
