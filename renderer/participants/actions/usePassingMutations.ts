import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import {
  ChangePassingsStatusDocument,
  DeletePassingsDocument,
  GetPassingsReadElsewhereDocument,
  ReprocessPassingsV2Document,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { succeeds } from '../../data/mutationResults';
import type { Passing } from '../../domain/generated/records';
import { PASSING_STATUS } from '../../domain/rules/domainConstants';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { passingsWithTokens, type ManualPassingStatus } from './passingsMenu';

export interface PassingsChange {
  tokens: readonly string[];
  affected: readonly Passing[];
  /** Null when the passings are deleted. */
  status: string | null;
}

interface PassingMutationsInput {
  event_token: string;
  /** Only this participant's passings can be deleted. "-" allows all participants. */
  participant_token: string;
  passings: readonly Passing[];
  deletedText: string;
  /** Calls `send` and updates the screen. Returns whether the change succeeded. */
  follow: (change: PassingsChange, send: () => Promise<boolean>) => Promise<boolean>;
}

interface Action extends Omit<PassingsChange, 'affected'> {
  stage: string;
  doneStage?: string;
  done: string;
  request: () => Promise<boolean>;
}

/** Passings to reprocess once the operator has decided whether to move them to another checkpoint. */
export interface PendingMove {
  tokens: readonly string[];
  count: number;
}

const SYNTHETIC = PASSING_STATUS.SYNTHETIC_START_CREATED;
const SET_BY_HAND: readonly string[] = [PASSING_STATUS.VALIDATED_BY_USER, PASSING_STATUS.INVALIDATED_BY_USER];

export function usePassingMutations({
  event_token,
  participant_token,
  passings,
  deletedText,
  follow,
}: PassingMutationsInput) {
  const [pendingDeletion, setPendingDeletion] = useState<readonly string[]>([]);
  const [pendingMove, setPendingMove] = useState<PendingMove | null>(null);
  const client = useApolloClient();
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

  /** Asks the operator first if a reader has moved to another checkpoint since it detected the passings. */
  async function reprocess(selection: readonly string[]): Promise<void> {
    const selected = passingsWithTokens(passings, selection).filter(({ status }) => status !== SYNTHETIC);
    const isBulk = selection.length > 1;
    const reprocessed = isBulk
      ? selected.filter(({ status }) => !SET_BY_HAND.includes(status ?? ''))
      : selected;
    if (reprocessed.length < selected.length) {
      showInfoToast(
        'Passings that were validated or invalidated by hand stay as they are. To process one of them again, select only that one.',
      );
    }
    const tokens = reprocessed.flatMap(({ passing_token }) => passing_token ?? []);
    if (tokens.length === 0) return;
    try {
      const { data } = await client.query({
        query: GetPassingsReadElsewhereDocument,
        variables: { event_token, passing_tokens: tokens },
        fetchPolicy: 'no-cache',
      });
      const count = data!.getPassingsReadElsewhere;
      if (count > 0) setPendingMove({ tokens, count });
      else await requestReprocessing(tokens, false);
    } catch (error) {
      showErrorToast(error);
    }
  }

  function requestReprocessing(tokens: readonly string[], to_present_checkpoints: boolean): Promise<void> {
    const variables = { event_token, passing_tokens: [...tokens], to_present_checkpoints };
    return run({
      tokens,
      status: PASSING_STATUS.RE_PROCESSED,
      stage: 'action_reprocessing_passings',
      doneStage: 'action_reprocess_queued',
      done: 'Passing reprocess started',
      request: () => succeeds(reprocessPassings({ variables }), 'reprocessPassingsV2'),
    });
  }

  function answerMove(isMoved: boolean): void {
    if (!pendingMove) return;
    setPendingMove(null);
    void requestReprocessing(pendingMove.tokens, isMoved);
  }

  function setStatus(tokens: readonly string[], new_status: ManualPassingStatus): Promise<void> {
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
    pendingDeletion,
    askDeletion: setPendingDeletion,
    cancelDeletion: () => setPendingDeletion([]),
    acceptDeletion,
    reprocess,
    pendingMove,
    answerMove,
    setStatus,
    isDeleting: deleting.loading,
    isReprocessing: reprocessing.loading,
    isChangingStatus: changing.loading,
  };
}
