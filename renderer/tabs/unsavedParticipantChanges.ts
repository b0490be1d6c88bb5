import { createContext, useContext } from 'react';

/** A participant's form that can have unsaved edits. */
export interface GuardedParticipant {
  /** False until the form is loaded. Before that, there is nothing to save. */
  ready: boolean;
  hasEdits: boolean;
  /** Returns whether the edits were saved. */
  save: () => Promise<boolean>;
}

export interface UnsavedParticipantChanges {
  /** Registers a form. Returns a function that removes it again. */
  register: (id: string, participant: GuardedParticipant) => () => void;
  /**
   * Closes immediately if there are no unsaved edits. Otherwise, the operator first has to save or discard them.
   * `question` replaces the standard text of the dialog.
   */
  requestClose: (id: string, close: () => void, dirty: boolean, question?: string) => void;
}

export const UnsavedParticipantChangesContext = createContext<UnsavedParticipantChanges | null>(null);

/**
 * Returns the functions of the open event that protect unsaved edits. Returns null if no event is open. Tabs then close
 * without asking.
 */
export function useUnsavedParticipantChanges(): UnsavedParticipantChanges | null {
  return useContext(UnsavedParticipantChangesContext);
}

/** Returns the id under which a participant's tab registers its form. */
export function participantGuardId(event_token: string, tabId: string): string {
  return `${event_token}:${tabId}`;
}
