import { createContext, useContext } from 'react';

export interface GuardedParticipant {
  /** False until the form is loaded. Before that, there is nothing to save. */
  ready: boolean;
  hasEdits: boolean;
  /** Returns whether the edits were saved. */
  save: () => Promise<boolean>;
}

export interface UnsavedParticipantChanges {
  /** Returns a function that removes the form again. */
  register: (id: string, participant: GuardedParticipant) => () => void;
  /**
   * Closes immediately if there are no unsaved edits. Otherwise, the operator first has to save or discard them.
   * `question` replaces the standard text of the dialog.
   */
  requestClose: (id: string, close: () => void, dirty: boolean, question?: string) => void;
}

export const UnsavedParticipantChangesContext = createContext<UnsavedParticipantChanges | null>(null);

/** Returns null if no event is open. Tabs then close without asking. */
export function useUnsavedParticipantChanges(): UnsavedParticipantChanges | null {
  return useContext(UnsavedParticipantChangesContext);
}

export function participantGuardId(event_token: string, tabId: string): string {
  return `${event_token}:${tabId}`;
}
