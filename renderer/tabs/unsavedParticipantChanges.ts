import { createContext, useContext } from 'react';

/** What the guard of unsaved changes needs from a participant's edit form. */
export interface GuardedParticipant {
  /** False until the form has loaded: there is nothing to save yet. */
  ready: boolean;
  hasEdits: boolean;
  /** Returns whether the edits were saved. */
  save: () => Promise<boolean>;
}

export interface UnsavedParticipantChanges {
  /** Returns a function that removes the registration. */
  register: (id: string, participant: GuardedParticipant) => () => void;
  /**
   * Calls `close` at once if nothing is unsaved, otherwise after the operator has saved or discarded the edits.
   * `question` replaces the usual question.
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
