/*
 * Provides the two ways out of an open event: choosing another event and signing out. Each passes
 * the guard for unsaved tabs first and the operator exit guard second, and only then clears the
 * event token and the UI state. On the desktop, signing out adds a last question whose state is
 * returned as dialog props.
 */
import { useState } from 'react';
import { authOperations } from '../../data/account/authOperations';
import { credentialsVar } from '../../data/reactiveVars';
import { isDesktopApp } from '../../data/runMode';
import { uiOperations } from '../../tabs/uiState';
import { useOperatorExitGuard } from '../exit/OperatorExitGuard';
import { useTabGuard } from '../exit/TabGuard';

const { operations } = authOperations(credentialsVar);

/**
 * The UI state is cleared only after the token has been reset. If that fails, it is kept.
 */
async function leaveEvent(): Promise<void> {
  await operations.setEventToken(null);
  uiOperations.clearUi();
}

/**
 * The event is left before the account, so a failure in leaving also stops the sign-out.
 */
async function signOutAtOnce(): Promise<void> {
  await leaveEvent();
  await operations.signOut();
}

/**
 * These actions first ask about unsaved work, then about a live event, then about changes that are not synchronised
 * yet.
 */
export function useLeaveEvent() {
  const { closeUnsavedTabs } = useTabGuard();
  const { guardOperatorExit } = useOperatorExitGuard();
  const [confirming, setConfirming] = useState(false);

  function selectEvent(): void {
    closeUnsavedTabs(() => guardOperatorExit({ action: 'select-event', onConfirm: () => void leaveEvent() }));
  }

  function signOut(): void {
    // The desktop app opens the question instead of signing out; elsewhere, passing the guards is
    // enough.
    const onConfirm = isDesktopApp ? () => setConfirming(true) : () => void signOutAtOnce();
    closeUnsavedTabs(() => guardOperatorExit({ action: 'sign-out', onConfirm }));
  }

  return {
    selectEvent,
    signOut,
    signOutQuestion: {
      open: confirming,
      handleClose: () => setConfirming(false),
      handleAccept: () => {
        // Closes the question at once, without waiting for the sign-out to finish.
        setConfirming(false);
        void signOutAtOnce();
      },
    },
  };
}
