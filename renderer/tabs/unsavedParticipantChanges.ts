import { createContext, useContext } from 'react';

/** The participant's edit form, as seen by the guard of unsaved changes. */
export interface GuardedParticipant {
  /** False until the form has loaded. Until then, there is nothing to save. */
  ready: boolean;
  hasEdits: boolean;
  /** Returns whether the edits were saved. */
  save: () => Promise<boolean>;
}

export interface UnsavedParticipantChanges {
  /** Returns a function that removes the registration. */
  register: (id: string, participant: GuardedParticipant) => () => void;
  /**
   * Closes at once if there are no unsaved edits. Otherwise asks the operator to save or discard them first. `question`
   * replaces the usual question.
   */
  requestClose: (id: string, close: () => void, dirty: boolean, question?: string) => void;
}

export const UnsavedParticipantChangesContext = createContext<UnsavedParticipantChanges | null>(null);

/** Returns the guard of the open event. Outside its provider it returns null, and tabs close without a question. */
export function useUnsavedParticipantChanges(): UnsavedParticipantChanges | null {
  return useContext(UnsavedParticipantChangesContext);
}

/** The id under which a participant's tab registers its form with the guard. */
export function participantGuardId(event_token: string, tabId: string): string {
  return `${event_token}:${tabId}`;
}
