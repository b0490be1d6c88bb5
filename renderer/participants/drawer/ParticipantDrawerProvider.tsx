import { createContext, useContext, useEffect, useState, type ReactNode } from 'react';
import type { Participant } from '../../domain/generated/records';
import {
  registerParticipantDrawerCloser,
  registerParticipantDrawerOpener,
  type ParticipantDrawerRequest,
} from '../../shell/workspace/participantDrawerSlots';
import {
  isUsableWidth,
  participantTokenOf,
  readParticipantDrawerWidth,
  storeParticipantDrawerWidth,
  type DrawerPendingAction,
} from './participantDrawerModel';

interface ParticipantDrawerContextValue {
  drawerOpen: boolean;
  participant: Participant | null;
  participantToken: string | null;
  /** In pixels; the window may leave less. */
  preferredWidth: number;
  requestClose: () => void;
  /** Closes without a question: there is nothing left to save. */
  closeAfterDelete: () => void;
  /** Closes, then calls back to open the participant's tab. */
  requestOpenInTab: (openTab: () => void) => void;
  setPreferredWidth: (width: number) => void;
}

const ParticipantDrawerContext = createContext<ParticipantDrawerContextValue | null>(null);

export function useParticipantDrawer(): ParticipantDrawerContextValue {
  const drawer = useContext(ParticipantDrawerContext);
  if (!drawer) throw new Error('useParticipantDrawer must be used within ParticipantDrawerProvider');
  return drawer;
}

type Shown = Pick<ParticipantDrawerContextValue, 'drawerOpen' | 'participant' | 'participantToken'>;

const closed: Shown = { drawerOpen: false, participant: null, participantToken: null };

/** Owns which participant the drawer shows, and asks before unsaved changes are lost. */
export function ParticipantDrawerProvider({ children }: { children: ReactNode }) {
  const [shown, setShown] = useState(closed);
  const [preferredWidth, setWidth] = useState(readParticipantDrawerWidth);
  const { drawerOpen, participantToken } = shown;

  function show(request: ParticipantDrawerRequest): void {
    const { participant } = request;
    setShown({ drawerOpen: true, participant, participantToken: participantTokenOf(request) });
  }

  function apply(action: DrawerPendingAction): void {
    if (action.type === 'switch') show(action.request);
    else setShown(closed);
    if (action.type === 'open-tab') action.openTab();
  }

  function ask(action: DrawerPendingAction): void {
    if (drawerOpen) apply(action);
  }

  function open(request: ParticipantDrawerRequest): void {
    const token = participantTokenOf(request);
    if (!token) return;
    // The participant already shown keeps its form, and the changes in it.
    if (!drawerOpen || token === participantToken) show(request);
    else ask({ type: 'switch', request });
  }

  const requestClose = () => ask({ type: 'close' });

  useEffect(() => {
    registerParticipantDrawerOpener(open);
    registerParticipantDrawerCloser(requestClose);
    return () => {
      registerParticipantDrawerOpener();
      registerParticipantDrawerCloser();
    };
  });

  const value: ParticipantDrawerContextValue = {
    ...shown,
    preferredWidth,
    requestClose,
    closeAfterDelete: () => apply({ type: 'close' }),
    requestOpenInTab: (openTab) => ask({ type: 'open-tab', openTab }),
    setPreferredWidth: (width) => {
      if (!isUsableWidth(width)) return;
      setWidth(Math.round(width));
      storeParticipantDrawerWidth(Math.round(width));
    },
  };
  return <ParticipantDrawerContext value={value}>{children}</ParticipantDrawerContext>;
}
