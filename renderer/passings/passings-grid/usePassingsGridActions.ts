import { useTranslation } from 'react-i18next';
import { usePassingsActions } from '../../data/event/PassingsProvider';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';
import { buildPassingContextMenuOptions, passingsWithTokens } from '../../participants/actions/passingsMenu';
import { useParticipantActions } from '../../participants/actions/useParticipantActions';
import { usePassingMutations, type PassingsChange } from '../../participants/actions/usePassingMutations';
import { passingEventsOfChange } from './passingsGridModel';
import type { PassingsPage, PassingsScope } from './usePassingsPage';

export interface PassingsGridActionsInput {
  scope: PassingsScope;
  page: PassingsPage;
  /** Also reloads the totals that are shown with the grid. */
  refreshAllPassings: () => Promise<unknown>;
}

export function usePassingsGridActions(
  { scope, page, refreshAllPassings }: PassingsGridActionsInput,
  clearSelection: () => void,
) {
  const { event_token, checkpointToken = null, raceToken } = scope;
  const { t } = useTranslation();
  const heldPassings = usePassingsActions();
  const participants = useParticipantActions({ eventToken: event_token, raceToken, refreshAllPassings });
  const mutations = usePassingMutations({
    event_token,
    participant_token: '-',
    passings: page.rows,
    deletedText: 'PASSINGS_DELETED_SUCCESS',
    follow: async (change, send) => {
      const isDone = await send();
      if (isDone) show(change);
      await refreshAllPassings();
      return isDone;
    },
  });

  function show(change: PassingsChange): void {
    const { tokens, status } = change;
    page.changeLocally(tokens, status);
    if (status) heldPassings.updatePassingsStatusLocally(tokens, status);
    else {
      void heldPassings.removePassingsLocally(tokens);
      clearSelection();
    }
    passingEventsOfChange(change, checkpointToken).forEach(emitPassingEvent);
  }

  function menuOf(selection: readonly string[]): ContextMenuOption[] {
    const options = buildPassingContextMenuOptions({
      ...mutations,
      t,
      selection,
      rows: page.rows,
      onDelete: () => mutations.askDeletion(selection),
      onReprocess: () => void mutations.reprocess(selection),
      onSetStatus: (status) => void mutations.setStatus(selection, status),
    });
    const { participantMenuOption } = participants.participantMenu(passingsWithTokens(page.rows, selection));
    if (!participantMenuOption) return options;
    return [...options, { type: 'divider', key: 'participant-actions-divider' }, participantMenuOption];
  }

  const { isDeleting, isReprocessing, isChangingStatus } = mutations;
  return {
    ...mutations,
    menuOf,
    isBusy: isDeleting || isReprocessing || isChangingStatus || participants.isParticipantActionInProgress,
    participantActionDialogs: participants.participantActionDialogs,
  };
}
