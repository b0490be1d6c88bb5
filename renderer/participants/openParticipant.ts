/*
 * Opens the editing tab of a participant and builds its label from the bib and name. The
 * participant's token serves as the tab id.
 */
import type { Participant } from '../domain/generated/records';
import { trimToNull } from '../domain/rules/recordValues';
import { TAB_TYPE } from '../tabs/tabTypes';
import { uiOperations } from '../tabs/uiState';

type KnownParticipant = Pick<Participant, 'participant_token' | 'bib' | 'name' | 'lastname'>;

/** Shows the given fields until the participant is loaded. Does nothing without a token. */
export function openParticipant(participant: KnownParticipant, { inTab = false } = {}): void {
  // Used for both the tab id and the editor's props, so the two agree.
  const participant_token = trimToNull(participant.participant_token);
  if (!participant_token) return;
  uiOperations.createNewTab(
    {
      tabLabel: participantTabLabel(participant),
      tabId: participant_token,
      tabType: TAB_TYPE.EDIT_PARTICIPANT,
      tabProps: { participant, participant_token },
    },
    { bypassParticipantDrawer: inTab },
  );
}

/**
 * Bib '7' with Ana Silva gives '# 7. Ana Silva'. Missing parts are left out without stray spaces,
 * and 'Participant' stands in when nothing remains.
 */
export function participantTabLabel(participant: KnownParticipant): string {
  const bib = trimToNull(participant.bib);
  return (
    [bib && `# ${bib}.`, participant.name, participant.lastname].filter(Boolean).join(' ') || 'Participant'
  );
}
