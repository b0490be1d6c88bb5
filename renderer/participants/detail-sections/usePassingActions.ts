import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import {
  ChangePassingsStatusDocument,
  DeletePassingsDocument,
  ReprocessPassingsV2Document,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { succeeds } from '../../data/mutationAnswers';
import type { Passing } from '../../domain/generated/records';
import { PASSING_STATUS } from '../../domain/rules/domainConstants';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { passingEventsOf } from './passingEventsOf';
import { passingsWithTokens, type StatusByHand } from './passingsMenu';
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

interface Action {
  tokens: readonly string[];
  stage: string;
  doneStage?: string;
  done: string;
  /** Answers whether the backend did it. */
  request: () => Promise<boolean>;
  onDone?: () => void;
}

/** What the operator can do to a participant's passings. What the backend refuses changes nothing here. */
export function usePassingActions(input: PassingActionsInput) {
  const { event_token, participant_token } = input;
  const { passings, removePassingsLocally, updatePassingsStatusLocally } = useLocalPassings(input.passings);
  const [pendingDeletion, setPendingDeletion] = useState<readonly string[]>([]);
  const [deletePassings, deleting] = useMutation(DeletePassingsDocument);
  const [reprocessPassings, reprocessing] = useMutation(ReprocessPassingsV2Document);
  const [changeStatus, changing] = useMutation(ChangePassingsStatusDocument);

  /** Answers once every view of the participant is up to date. */
  function run({ tokens, stage, doneStage, done, request, onDone }: Action): Promise<boolean> {
    const affected = passingsWithTokens(passings, tokens);
    const act = async () => {
      if (!(await request())) {
        await settled(input.refetchParticipantPassings);
        return false;
      }
      onDone?.();
      showSuccessToast(done);
      passingEventsOf(affected).forEach(emitPassingEvent);
      await settled(
        input.refetchParticipantDetails,
        input.refetchRaceResults,
        input.refetchParticipantPassings,
      );
      return true;
    };
    return reportLocalRecalculation(event_token, stage, act, doneStage);
  }

  /** Shows the status at once, until the backend's own list tells it. */
  async function runWithStatus(status: string, action: Action): Promise<void> {
    updatePassingsStatusLocally(action.tokens, status);
    await run(action);
    updatePassingsStatusLocally(action.tokens, null);
  }

  async function acceptDeletion(): Promise<void> {
    const tokens = pendingDeletion;
    const variables = { event_token, participant_token, passing_tokens: [...tokens] };
    await run({
      tokens,
      stage: 'action_deleting_passings',
      done: 'Passings deleted',
      request: () => succeeds(deletePassings({ variables }), 'deletePassings'),
      onDone: () => {
        removePassingsLocally(tokens);
        setPendingDeletion([]);
      },
    });
  }

  async function reprocess(selection: readonly string[]): Promise<void> {
    const tokens = passingsWithTokens(passings, selection).flatMap(({ passing_token, status }) =>
      passing_token && status !== PASSING_STATUS.SYNTHETIC_START_CREATED ? passing_token : [],
    );
    if (tokens.length === 0) return;
    const variables = { event_token, passing_tokens: tokens };
    await runWithStatus(PASSING_STATUS.RE_PROCESSED, {
      tokens,
      stage: 'action_reprocessing_passings',
      doneStage: 'action_reprocess_queued',
      done: 'Passing reprocess started',
      request: () => succeeds(reprocessPassings({ variables }), 'reprocessPassingsV2'),
    });
  }

  async function setStatus(tokens: readonly string[], new_status: StatusByHand): Promise<void> {
    const variables = { event_token, passing_tokens: [...tokens], new_status };
    await runWithStatus(new_status, {
      tokens,
      stage: 'action_applying_changes',
      done: 'Passing status updated',
      request: () => succeeds(changeStatus({ variables }), 'changePassingsStatus'),
    });
  }

  return {
    /** With what was done to them and the backend has not told yet. */
    passings,
    /** The passings whose deletion waits for the operator's answer. */
    pendingDeletion,
    askDeletion: setPendingDeletion,
    cancelDeletion: () => setPendingDeletion([]),
    acceptDeletion,
    reprocess,
    setStatus,
    isDeleting: deleting.loading,
    isReprocessing: reprocessing.loading,
    isChangingStatus: changing.loading,
  };
}

async function settled(...refetches: ((() => unknown) | null | undefined)[]): Promise<void> {
  await Promise.allSettled(refetches.map(async (refetch) => refetch?.()));
}
