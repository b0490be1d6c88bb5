import type { WorkspaceTab } from '../data/reactiveVars';
import type { Participant } from '../domain/generated/records';

/** The participant to open. The fields in `participant` are shown until the drawer has loaded the complete record. */
export interface ParticipantDrawerRequest {
  participant: Participant | null;
  participant_token?: string | null;
}

let opener: ((request: ParticipantDrawerRequest) => void) | undefined;
let closer: ((onClosed?: () => void) => void) | undefined;

/**
 * Registers the function that opens the drawer. The drawer's provider calls this when it mounts. When it unmounts, it
 * calls this without a function.
 */
export function registerParticipantDrawerOpener(handler?: (request: ParticipantDrawerRequest) => void): void {
  opener = handler;
}

export function registerParticipantDrawerCloser(handler?: typeof closer): void {
  closer = handler;
}

/** Opens a participant in the drawer instead of a tab. Returns false if there is no drawer. */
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

/**
 * Closes the drawer. If there are unsaved edits, asks the operator first. Calls `onClosed` when the drawer is closed,
 * or immediately if it was not open.
 */
export function closeParticipantDrawer(onClosed?: () => void): void {
  if (closer) closer(onClosed);
  else onClosed?.();
}
