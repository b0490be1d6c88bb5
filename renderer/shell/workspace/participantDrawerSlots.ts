import type { WorkspaceTab } from '../../data/reactiveVars';

interface DrawerRequest {
  participant: unknown;
  participant_token: string;
}

let opener: ((request: DrawerRequest) => void) | undefined;
let closer: (() => void) | undefined;

/** The participant drawer's provider registers its handlers while it is mounted, and nothing when it goes. */
export function registerParticipantDrawerOpener(handler?: (request: DrawerRequest) => void): void {
  opener = handler;
}

export function registerParticipantDrawerCloser(handler?: () => void): void {
  closer = handler;
}

/** Shows the participant of a tab in the drawer; false when there is no drawer. */
export function openParticipantDrawer({
  tabId,
  tabProps,
}: Pick<WorkspaceTab, 'tabId'> & { tabProps?: WorkspaceTab['tabProps'] }): boolean {
  opener?.({
    participant: tabProps?.participant ?? null,
    participant_token: String(tabProps?.participant_token || tabId),
  });
  return opener !== undefined;
}

export function closeParticipantDrawer(): void {
  closer?.();
}
