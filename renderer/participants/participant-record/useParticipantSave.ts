import { useApolloClient, useMutation } from '@apollo/client/react';
import { useRef, useState } from 'react';
import {
  ChangeParticipantsRaceDocument,
  GetParticipantInfoDocument,
  GetPassingsByParticipantDocument,
  SaveParticipantInfoDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { isMutationSuccess, isSaved } from '../../data/mutationResults';
import { errorMessage } from '../../domain/formats/errorMessage';
import type { SaveParticipantInfoInput } from '../../domain/generated/records';
import { groupTimeDifferenceSeconds } from '../../domain/results/builderPrimitives';
import { useEventGroups, useEventRaces } from '../../domain/stores/useEventData';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { PARTICIPANT_ACTION_REFETCH_QUERIES, showParticipantSaveError } from '../participantOperations';
import { assessPassingsCompatibility, type PassingsCompatibility } from '../swap/passingsCompatibility';
import { findRaceByToken } from '../swap/swapModel';

const RACE_CHANGE_REFUSALS: Readonly<Record<string, string | undefined>> = {
  ParticipantsNotFound: 'Could not find participant to change race',
  FailedToReprocessPassings: 'Could not enqueue passings reprocess after race change.',
};

/**
 * The operator has to confirm a race change if passings would no longer count, or if the start time or wave of the old
 * race would still apply.
 */
export interface RaceChangeWarning extends PassingsCompatibility {
  kept_start_time: string | null;
  kept_wave: string | null;
  answer: (isConfirmed: boolean) => void;
}

/** Sends a race change first, and warns the operator if it could affect the participant's result. */
export function useParticipantSave(event_token: string) {
  const client = useApolloClient();
  const { races } = useEventRaces(event_token);
  const { groups } = useEventGroups(event_token);
  const [sendRace] = useMutation(ChangeParticipantsRaceDocument, PARTICIPANT_ACTION_REFETCH_QUERIES);
  const [sendInfo] = useMutation(SaveParticipantInfoDocument, PARTICIPANT_ACTION_REFETCH_QUERIES);
  const [raceWarning, setRaceWarning] = useState<RaceChangeWarning | null>(null);
  const [isSaving, setSaving] = useState(false);
  const isBusy = useRef(false);

  async function isRaceChangeConfirmed(
    race_token: string,
    edited: SaveParticipantInfoInput,
  ): Promise<boolean> {
    const variables = { event_token, participant_token: edited.participant_token };
    const fetchPolicy = 'network-only';
    const [passings, info] = await Promise.all([
      client.query({ query: GetPassingsByParticipantDocument, variables, fetchPolicy }),
      client.query({ query: GetParticipantInfoDocument, variables, fetchPolicy }),
    ]);
    const targetRace = findRaceByToken(races, race_token) ?? { race_token };
    const assessment = assessPassingsCompatibility(passings.data?.getPassingsByParticipant, targetRace);
    const { individual_start_time, group_id } = info.data?.getParticipantInfo ?? {};
    const kept_start_time = (edited.individual_start_time === undefined && individual_start_time) || null;
    const isInWave = groupTimeDifferenceSeconds(groups, group_id) !== 0;
    const kept_wave = (edited.group_id === undefined && isInWave && group_id) || null;
    if (assessment.incompatible_count === 0 && !kept_start_time && !kept_wave) return true;

    const isConfirmed = await new Promise<boolean>((answer) =>
      setRaceWarning({ ...assessment, kept_start_time, kept_wave, answer }),
    );
    setRaceWarning(null);
    return isConfirmed;
  }

  function changeRace(participant_token: string, race_token: string): Promise<boolean> {
    const variables = { event_token, race_token, participants_tokens: [participant_token] };
    const change = async () => {
      try {
        const answer = (await sendRace({ variables })).data?.changeParticipantsRace;
        if (!isMutationSuccess(answer)) throw new Error(answer ?? '');
        return true;
      } catch (error) {
        showErrorToast(RACE_CHANGE_REFUSALS[errorMessage(error)] ?? error);
        return false;
      }
    };
    return reportLocalRecalculation(
      event_token,
      'action_changing_participant_race',
      change,
      'action_reprocess_queued',
    );
  }

  async function saveInfo(participant: SaveParticipantInfoInput): Promise<boolean> {
    try {
      const answer = (await sendInfo({ variables: { event_token, participant } })).data?.saveParticipantInfo;
      if (!isSaved(answer)) throw new Error(answer ?? '');
    } catch (error) {
      showParticipantSaveError(error);
      return false;
    }
    showSuccessToast('Participant information saved');
    return true;
  }

  async function runParticipantSave(participant: SaveParticipantInfoInput): Promise<boolean> {
    const { race_token, ...withoutRace } = participant;
    if (!race_token) {
      setSaving(true);
      return saveInfo(participant);
    }
    if (!(await isRaceChangeConfirmed(race_token, withoutRace))) return false;
    setSaving(true);
    return (await changeRace(participant.participant_token, race_token)) && saveInfo(withoutRace);
  }

  /** Returns false if the edits were not saved. The operator has then been notified. */
  async function save(participant: SaveParticipantInfoInput): Promise<boolean> {
    if (isBusy.current) return false;
    isBusy.current = true;
    try {
      return await runParticipantSave(participant);
    } catch (error) {
      showErrorToast(error);
      return false;
    } finally {
      isBusy.current = false;
      setSaving(false);
    }
  }

  return { save, isSaving, raceWarning };
}
