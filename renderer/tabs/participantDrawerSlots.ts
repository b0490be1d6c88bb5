import type { WorkspaceTab } from '../data/reactiveVars';
import type { Participant } from '../domain/generated/records';

/** The fields in `participant` are shown until the drawer has loaded the complete record. */
export interface ParticipantDrawerRequest {
  participant: Participant | null;
  participant_token?: string | null;
}

let opener: ((request: ParticipantDrawerRequest) => void) | undefined;
let closer: ((onClosed?: () => void) => void) | undefined;

/** The drawer's provider calls this without a function when it unmounts. */
export function registerParticipantDrawerOpener(handler?: (request: ParticipantDrawerRequest) => void): void {
  opener = handler;
}

export function registerParticipantDrawerCloser(handler?: typeof closer): void {
  closer = handler;
}

/** Returns false if there is no drawer. */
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

/** Calls `onClosed` when the drawer is closed, or immediately if it was not open. */
export function closeParticipantDrawer(onClosed?: () => void): void {
  if (closer) closer(onClosed);
  else onClosed?.();
}
