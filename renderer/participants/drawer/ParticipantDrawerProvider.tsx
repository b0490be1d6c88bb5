import { createContext, useContext, useEffect, useState, type ReactNode } from 'react';
import type { Participant } from '../../domain/generated/records';
import {
  registerParticipantDrawerCloser,
  registerParticipantDrawerOpener,
  type ParticipantDrawerRequest,
} from '../../tabs/participantDrawerSlots';
import { useUnsavedParticipantChanges } from '../../tabs/unsavedParticipantChanges';
import {
  isUsableWidth,
  participantTokenOf,
  readParticipantDrawerWidth,
  storeParticipantDrawerWidth,
} from './participantDrawerModel';

interface ParticipantDrawerState {
  drawerOpen: boolean;
  participant: Participant | null;
  participantToken: string | null;
}

interface ParticipantDrawerContextValue extends ParticipantDrawerState {
  /** In pixels; the window may leave less. */
  preferredWidth: number;
  requestClose: () => void;
  /** Closes without a question: there is nothing left to save. */
  closeAfterDelete: () => void;
  /** Closes, then calls back to open the participant's tab. */
  requestOpenInTab: (openTab: () => void) => void;
  /** The shown form tells whether it has unsaved edits. */
  setDirty: (isDirty: boolean) => void;
  setPreferredWidth: (width: number) => void;
}

const ParticipantDrawerContext = createContext<ParticipantDrawerContextValue | null>(null);

export function useParticipantDrawer(): ParticipantDrawerContextValue {
  const drawer = useContext(ParticipantDrawerContext);
  if (!drawer) throw new Error('useParticipantDrawer must be used within ParticipantDrawerProvider');
  return drawer;
}

/** Under this id the drawer's form registers with the guard of unsaved changes. */
export const DRAWER_GUARD_ID = 'participant-drawer';

const closed: ParticipantDrawerState = { drawerOpen: false, participant: null, participantToken: null };

/** Owns which participant the drawer shows. Unsaved edits go only after a question. */
export function ParticipantDrawerProvider({ children }: { children: ReactNode }) {
  const guard = useUnsavedParticipantChanges();
  const [shown, setShown] = useState(closed);
  const [isDirty, setDirty] = useState(false);
  const [preferredWidth, setWidth] = useState(readParticipantDrawerWidth);

  function close(): void {
    setShown(closed);
    setDirty(false);
  }

  /** Runs `goOn` once nothing unsaved is left in the drawer. */
  function leave(goOn: () => void, question?: string): void {
    if (guard) guard.requestClose(DRAWER_GUARD_ID, goOn, isDirty, question);
    else goOn();
  }

  function open(request: ParticipantDrawerRequest): void {
    const participantToken = participantTokenOf(request);
    if (!participantToken) return;
    const show = () => setShown({ drawerOpen: true, participant: request.participant, participantToken });
    // The participant already shown keeps its form, and the edits in it.
    if (participantToken === shown.participantToken) return show();
    leave(() => {
      setDirty(false);
      show();
    }, 'Save or discard your changes before opening another participant.');
  }

  function requestClose(onClosed?: () => void, question?: string): void {
    if (!shown.drawerOpen) return onClosed?.();
    leave(() => {
      close();
      onClosed?.();
    }, question);
  }

  function setPreferredWidth(width: number): void {
    if (!isUsableWidth(width)) return;
    setWidth(Math.round(width));
    storeParticipantDrawerWidth(Math.round(width));
  }

  useEffect(() => {
    registerParticipantDrawerOpener(open);
    registerParticipantDrawerCloser(requestClose);
    return () => {
      registerParticipantDrawerOpener();
      registerParticipantDrawerCloser();
    };
  });

  return (
    <ParticipantDrawerContext
      value={{
        ...shown,
        preferredWidth,
        requestClose: () => requestClose(),
        closeAfterDelete: close,
        requestOpenInTab: (openTab) =>
          requestClose(openTab, 'Save or discard your changes before opening this participant in a tab.'),
        setDirty,
        setPreferredWidth,
      }}
    >
      {children}
    </ParticipantDrawerContext>
  );
}
