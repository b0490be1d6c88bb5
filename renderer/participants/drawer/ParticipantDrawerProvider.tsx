/*
 * Holds which participant the drawer shows, whether it has unsaved edits and how wide the operator
 * wants it. Code outside the React tree reaches it through two registered functions, and
 * components inside reach it through `useParticipantDrawer`. Opening another participant and
 * closing both pass through `leave`, which lets the guard hold the step back until the edits are
 * settled. Only `closeAfterDelete` goes round it.
 */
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
  /** In pixels. In a small window, the drawer is narrower. */
  preferredWidth: number;
  requestClose: () => void;
  /** Does not ask about unsaved edits. */
  closeAfterDelete: () => void;
  /** Asks about unsaved edits, closes the drawer, then calls `openTab`. */
  requestOpenInTab: (openTab: () => void) => void;
  setDirty: (isDirty: boolean) => void;
  setPreferredWidth: (width: number) => void;
}

const ParticipantDrawerContext = createContext<ParticipantDrawerContextValue | null>(null);

export function useParticipantDrawer(): ParticipantDrawerContextValue {
  const drawer = useContext(ParticipantDrawerContext);
  if (!drawer) throw new Error('useParticipantDrawer must be used within ParticipantDrawerProvider');
  return drawer;
}

/**
 * The drawer's editor registers its save function under this id, and `leave` asks the guard with
 * the same one. With two different ids, the dialog could not find the function to call.
 */
export const DRAWER_GUARD_ID = 'participant-drawer';

const closed: ParticipantDrawerState = { drawerOpen: false, participant: null, participantToken: null };

/** Asks the operator before unsaved edits are discarded. */
export function ParticipantDrawerProvider({ children }: { children: ReactNode }) {
  // Null if there is no provider for the guard; `leave` then proceeds without asking.
  const guard = useUnsavedParticipantChanges();
  const [shown, setShown] = useState(closed);
  const [isDirty, setDirty] = useState(false);
  const [preferredWidth, setWidth] = useState(readParticipantDrawerWidth);

  // The dirty flag goes with the participant, or the next one would open as if it had edits.
  function close(): void {
    setShown(closed);
    setDirty(false);
  }

  /** Calls `proceed` once the operator has saved or discarded any unsaved edits. */
  function leave(proceed: () => void, question?: string): void {
    if (guard) guard.requestClose(DRAWER_GUARD_ID, proceed, isDirty, question);
    else proceed();
  }

  function open(request: ParticipantDrawerRequest): void {
    // A request without a usable token is ignored, and the drawer stays as it is.
    const participantToken = participantTokenOf(request);
    if (!participantToken) return;
    const show = () => setShown({ drawerOpen: true, participant: request.participant, participantToken });
    // If the drawer already shows this participant, the form keeps its edits.
    if (participantToken === shown.participantToken) return show();
    leave(() => {
      setDirty(false);
      show();
    }, 'Save or discard your changes before opening another participant.');
  }

  function requestClose(onClosed?: () => void, question?: string): void {
    // With no drawer open there is nothing to ask, so the follow-up runs at once.
    if (!shown.drawerOpen) return onClosed?.();
    leave(() => {
      close();
      onClosed?.();
    }, question);
  }

  function setPreferredWidth(width: number): void {
    // Zero, negative and non-finite widths are dropped here, so they reach neither the state nor
    // the storage.
    if (!isUsableWidth(width)) return;
    setWidth(Math.round(width));
    storeParticipantDrawerWidth(Math.round(width));
  }

  // Has no dependency list on purpose: `open` and `requestClose` read `shown` and `isDirty` from
  // their own render. Registered only once, they would go on seeing a closed, clean drawer and
  // replace edited participants without asking.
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
        // Wrapped so that a click event passed by a button is not taken for `onClosed` and called.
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
