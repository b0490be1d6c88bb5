import { TAB_TYPE } from '../shell/workspace/tabTypes';
import { uiOperations } from '../shell/workspace/uiState';

interface OpenedParticipant {
  participantToken: string | null | undefined;
  bib: string | null | undefined;
  name: string | null | undefined;
  /** What is known of the participant, shown until the record is read. */
  participant: object;
}

/** Opens a participant; does nothing for one without a token. */
export function openParticipantTab({ participantToken, bib, name, participant }: OpenedParticipant): void {
  const participant_token = participantToken?.trim();
  if (!participant_token) return;
  uiOperations.createNewTab({
    tabLabel: `# ${bib || '—'}. ${name || 'Participant'}`,
    tabId: participant_token,
    tabType: TAB_TYPE.EDIT_PARTICIPANT,
    tabProps: { participant, participant_token },
  });
}
