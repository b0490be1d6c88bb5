import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../domain/generated/records';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { AddPassingDialog } from '../add-passing/AddPassingDialog';
import { ParticipantSwapDialog } from '../swap/ParticipantSwapDialog';
import { findRaceByToken, type SwapMode, type SwapParticipant } from '../swap/swapModel';
import {
  collectKnownRaces,
  distinctParticipants,
  participantDialogEntries,
  participantMenuEntries,
  participantSubmenu,
  resolveRowRaceToken,
  type ActionParticipant,
  type ParticipantMenuExtras,
} from './participantActionsModel';
import { useParticipantOperations, type ParticipantOperationsInput } from './useParticipantOperations';

interface ParticipantActionsInput extends ParticipantOperationsInput {
  /** The list of the event's races may not contain this race yet. */
  race?: Race | null;
}

/** Kept while the dialog closes, so that its content does not change. */
interface DialogTarget {
  isOpen: boolean;
  participant: ActionParticipant;
}

/** Returns the menu for the selected rows, and the dialogs to render once beside the grid. */
export function useParticipantActions({ race = null, ...input }: ParticipantActionsInput) {
  const { eventToken, raceToken } = input;
  const { t } = useTranslation();
  const { races: eventRaces } = useEventRaces(eventToken);
  const { checkpoints } = useEventCheckpoints(eventToken);
  const operations = useParticipantOperations(input);
  const [adding, setAdding] = useState<DialogTarget | null>(null);
  const [swapping, setSwapping] = useState<DialogTarget | null>(null);

  const races = collectKnownRaces(eventRaces, [race]);
  const participantActionRace = (participant: ActionParticipant) => {
    const token = resolveRowRaceToken(participant, raceToken);
    return token ? findRaceByToken(races, token) : race;
  };
  const closed = (target: DialogTarget | null) => target && { ...target, isOpen: false };

  function participantMenu(rows: readonly ActionParticipant[], extras: ParticipantMenuExtras = {}) {
    const participants = distinctParticipants(rows);
    const participant = participants[0]!;
    const menu = {
      ...extras,
      t,
      participants,
      race: participant ? participantActionRace(participant) : null,
      isBusy: !eventToken || operations.isInProgress || Boolean(extras.isBusy),
      onSetWinner: () => void operations.setWinner(participant),
      onAddPassing: () => setAdding({ isOpen: true, participant }),
      onSwap: () => setSwapping({ isOpen: true, participant }),
      onSetStatus: (status: string) => void operations.setStatus(participants, status),
      onRestoreStatus: () => void operations.restoreStatus(participants),
    };
    const options = participantMenuEntries(menu);
    return {
      participantMenuOptions: options,
      participantDialogOptions: participantDialogEntries(menu),
      participantMenuOption: participantSubmenu(t, participants, options),
    };
  }

  async function confirmSwap(target: SwapParticipant, mode: SwapMode): Promise<void> {
    const source = swapping!.participant;
    if (!(await operations.swap(source, target, mode))) throw new Error('Not swapped');
    setSwapping(closed);
    await operations.finishParticipantAction('participant-swap', [source]);
  }

  const raceOfPassing = adding && participantActionRace(adding.participant);
  const participantActionDialogs = (
    <>
      {adding && raceOfPassing && (
        <AddPassingDialog
          open={adding.isOpen}
          handleClose={() => setAdding(closed)}
          event_token={eventToken ?? ''}
          participant={adding.participant}
          race={raceOfPassing}
          checkpoints={checkpoints}
          refetchRaceResults={() =>
            operations.finishParticipantAction('participant-add-passing', [adding.participant])
          }
        />
      )}
      {swapping && (
        <ParticipantSwapDialog
          open={swapping.isOpen}
          eventToken={eventToken ?? ''}
          sourceParticipant={{
            ...swapping.participant,
            race_token: resolveRowRaceToken(swapping.participant, raceToken),
          }}
          races={races}
          loading={operations.isSwapping}
          onClose={() => !operations.isSwapping && setSwapping(closed)}
          onConfirmSwap={confirmSwap}
        />
      )}
    </>
  );

  return {
    participantMenu,
    participantActionDialogs,
    isParticipantActionInProgress: operations.isInProgress,
  };
}
