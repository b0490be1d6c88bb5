import { createContext, useContext } from 'react';

/** A participant's edit form, as the guard of unsaved changes knows it. */
export interface GuardedParticipant {
  /** False while the form is not filled yet: there is nothing to save. */
  ready: boolean;
  hasEdits: boolean;
  /** Answers whether the edits were saved. */
  save: () => Promise<boolean>;
}

export interface UnsavedParticipantChanges {
  /** Answers the operation that takes this registration back. */
  register: (id: string, participant: GuardedParticipant) => () => void;
  /** Runs `close` at once, or after the operator saved or discarded unsaved edits. `question` says why it matters. */
  requestClose: (id: string, close: () => void, dirty: boolean, question?: string) => void;
}

export const UnsavedParticipantChangesContext = createContext<UnsavedParticipantChanges | null>(null);

/** The guard of the open event, or null outside its provider: tabs then close without a question. */
export function useUnsavedParticipantChanges(): UnsavedParticipantChanges | null {
  return useContext(UnsavedParticipantChangesContext);
}

/** Under this id a participant's tab registers its form with the guard. */
export function participantGuardId(event_token: string, tabId: string): string {
  return `${event_token}:${tabId}`;
}
