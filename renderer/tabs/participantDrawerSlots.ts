import type { WorkspaceTab } from '../data/reactiveVars';
import type { Participant } from '../domain/generated/records';

/** `participant` is shown until the drawer has loaded the record of `participant_token`. */
export interface ParticipantDrawerRequest {
  participant: Participant | null;
  participant_token?: string | null;
}

let opener: ((request: ParticipantDrawerRequest) => void) | undefined;
let closer: ((onClosed?: () => void) => void) | undefined;

/** The participant drawer's provider registers its handler when it mounts, and removes it when it unmounts. */
export function registerParticipantDrawerOpener(handler?: (request: ParticipantDrawerRequest) => void): void {
  opener = handler;
}

export function registerParticipantDrawerCloser(handler?: typeof closer): void {
  closer = handler;
}

/** Shows the participant of a tab in the drawer. Returns false when there is no drawer. */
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

/** Closes the drawer, and asks first if it has unsaved edits. Calls `onClosed` once no drawer is open. */
export function closeParticipantDrawer(onClosed?: () => void): void {
  if (closer) closer(onClosed);
  else onClosed?.();
}
