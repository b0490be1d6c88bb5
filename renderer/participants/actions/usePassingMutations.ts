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
import { showSuccessToast } from '../../ui/toasts/toasts';
import { passingsWithTokens, type StatusByHand } from './passingsMenu';

export interface PassingsChange {
  tokens: readonly string[];
  /** Those of them that are among the rows. */
  affected: readonly Passing[];
  /** What they become; null when they are deleted. */
  status: string | null;
}

interface PassingMutationsInput {
  event_token: string;
  /** Whose passings may be deleted; "-" for anybody's. */
  participant_token: string;
  passings: readonly Passing[];
  deletedText: string;
  /** Sends a change and brings the screen up to date with it. Answers what `send` answered: whether it was done. */
  follow: (change: PassingsChange, send: () => Promise<boolean>) => Promise<boolean>;
}

interface Action extends Omit<PassingsChange, 'affected'> {
  stage: string;
  doneStage?: string;
  done: string;
  request: () => Promise<boolean>;
}

/** Deleting passings, processing them again and setting their status, each with its notices. */
export function usePassingMutations({
  event_token,
  participant_token,
  passings,
  deletedText,
  follow,
}: PassingMutationsInput) {
  const [pendingDeletion, setPendingDeletion] = useState<readonly string[]>([]);
  const [deletePassings, deleting] = useMutation(DeletePassingsDocument);
  const [reprocessPassings, reprocessing] = useMutation(ReprocessPassingsV2Document);
  const [changeStatus, changing] = useMutation(ChangePassingsStatusDocument);

  async function run({ tokens, status, stage, doneStage, done, request }: Action): Promise<void> {
    if (tokens.length === 0) return;
    const send = async () => {
      const isDone = await request();
      if (isDone) showSuccessToast(done);
      return isDone;
    };
    const change = { tokens, status, affected: passingsWithTokens(passings, tokens) };
    await reportLocalRecalculation(event_token, stage, () => follow(change, send), doneStage);
  }

  function acceptDeletion(): Promise<void> {
    const variables = { event_token, participant_token, passing_tokens: [...pendingDeletion] };
    return run({
      tokens: pendingDeletion,
      status: null,
      stage: 'action_deleting_passings',
      done: deletedText,
      request: async () => {
        const isDone = await succeeds(deletePassings({ variables }), 'deletePassings');
        if (isDone) setPendingDeletion([]);
        return isDone;
      },
    });
  }

  function reprocess(selection: readonly string[]): Promise<void> {
    const tokens = passingsWithTokens(passings, selection).flatMap(({ passing_token, status }) =>
      passing_token && status !== PASSING_STATUS.SYNTHETIC_START_CREATED ? passing_token : [],
    );
    const variables = { event_token, passing_tokens: tokens };
    return run({
      tokens,
      status: PASSING_STATUS.RE_PROCESSED,
      stage: 'action_reprocessing_passings',
      doneStage: 'action_reprocess_queued',
      done: 'Passing reprocess started',
      request: () => succeeds(reprocessPassings({ variables }), 'reprocessPassingsV2'),
    });
  }

  function setStatus(tokens: readonly string[], new_status: StatusByHand): Promise<void> {
    const variables = { event_token, passing_tokens: [...tokens], new_status };
    return run({
      tokens,
      status: new_status,
      stage: 'action_applying_changes',
      done: 'Passing status updated',
      request: () => succeeds(changeStatus({ variables }), 'changePassingsStatus'),
    });
  }

  return {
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
