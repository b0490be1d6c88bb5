import type { Participant } from '../domain/generated/records';
import { trimToNull } from '../domain/rules/recordValues';
import { TAB_TYPE } from '../tabs/tabTypes';
import { uiOperations } from '../tabs/uiState';

type KnownParticipant = Pick<Participant, 'participant_token' | 'bib' | 'name' | 'lastname'>;

/**
 * Shows a participant in the drawer beside the workspace, or in a tab of its own. What is known already stands in until
 * the record is read. Does nothing for a participant without a token.
 */
export function openParticipant(participant: KnownParticipant, { inTab = false } = {}): void {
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

export function participantTabLabel(participant: KnownParticipant): string {
  const bib = trimToNull(participant.bib);
  return (
    [bib && `# ${bib}.`, participant.name, participant.lastname].filter(Boolean).join(' ') || 'Participant'
  );
}
