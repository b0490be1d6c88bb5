import type { WorkspaceTab } from '../data/reactiveVars';
import type { Participant } from '../domain/generated/records';

/** A participant to show; the record stands in until the participant's own is read. */
export interface ParticipantDrawerRequest {
  participant: Participant | null;
  participant_token?: string | null;
}

let opener: ((request: ParticipantDrawerRequest) => void) | undefined;
let closer: ((onClosed?: () => void) => void) | undefined;

/** The participant drawer's provider registers its handlers while it is mounted, and nothing when it goes. */
export function registerParticipantDrawerOpener(handler?: (request: ParticipantDrawerRequest) => void): void {
  opener = handler;
}

export function registerParticipantDrawerCloser(handler?: typeof closer): void {
  closer = handler;
}

/** Shows the participant of a tab in the drawer; false when there is no drawer. */
export function openParticipantDrawer({
  tabId,
  tabProps,
}: Pick<WorkspaceTab, 'tabId'> & { tabProps?: WorkspaceTab['tabProps'] }): boolean {
  opener?.({
    participant: (tabProps?.participant as Participant | undefined) ?? null,
    participant_token: String(tabProps?.participant_token || tabId),
  });
  return opener !== undefined;
}

/** Closes the drawer, after a question where it holds unsaved edits; `onClosed` runs once there is none open. */
export function closeParticipantDrawer(onClosed?: () => void): void {
  if (closer) closer(onClosed);
  else onClosed?.();
}
