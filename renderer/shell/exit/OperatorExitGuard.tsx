/*
 * Connects the exit guard to React, the page's data and the desktop bridge. The provider creates
 * one guard, derives the exit conditions from subscription, configuration and race data, and feeds
 * them to the guard in an effect. Requests to leave come from screens through the context or from
 * the main process through the bridge, and the guard's snapshot then drives the confirmation
 * dialog. In a browser, a `beforeunload` listener stands in for the close request.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import { createContext, useContext, useEffect, useState, useSyncExternalStore, type ReactNode } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { desktopBridge } from '../../data/desktopBridge';
import { GetRacesListDocument } from '../../data/generated/graphql';
import { useSubscription } from '../../data/live/SubscriptionProvider';
import { classifySyncStatus } from '../../data/live/syncStatus';
import { isDesktopApp } from '../../data/runMode';
import { ExitConfirmationDialog } from './ExitConfirmationDialog';
import { createExitGuard, type ExitConditions, type ExitGuard } from './exitGuard';
import { hasLiveEventRisk, isTiming } from './liveEventRisk';

/**
 * Without a provider, leaving is confirmed at once and registering unsaved work has no effect, so
 * components also work outside it.
 */
const OperatorExitGuardContext = createContext<Pick<ExitGuard, 'guardOperatorExit' | 'guardUnsavedWork'>>({
  guardOperatorExit: ({ onConfirm }) => onConfirm(),
  guardUnsavedWork: () => () => {},
});

/** Screens must use this guard to leave the open event or to sign out. */
export function useOperatorExitGuard() {
  return useContext(OperatorExitGuardContext);
}

interface OperatorExitGuardProviderProps {
  /** Null on the home page. */
  eventToken: string | null;
  children: ReactNode;
}

/** Asks for confirmation if the operator leaves a live event, or leaves before all changes are synchronized. */
export function OperatorExitGuardProvider({ eventToken, children }: OperatorExitGuardProviderProps) {
  // The state initializer runs once per mount, so the guard survives rerenders. A new guard would
  // lose the open question, its `onConfirm` and the registered unsaved-work question.
  const [guard] = useState(() =>
    createExitGuard({
      acknowledgeCloseRequest: () => desktopBridge?.acknowledgeAppCloseRequested(),
      closeApplication: () => void desktopBridge?.confirmAppClose(true).catch(() => {}),
    }),
  );
  const conditions = useExitConditions(eventToken);
  // Effects run in the order of these hooks, so on mount the guard knows the conditions before the
  // page reports that it can answer close requests.
  useConditions(guard, conditions);
  useWindowClose(guard, conditions);
  useLeavePageQuestion(conditions.hasLiveEventRisk);

  // The dialog is mounted while `displayed` is set, but open only while `shown` is. This leaves
  // time for the fade-out, whose end calls `guard.dialogExited`.
  const { shown, displayed } = useSyncExternalStore(guard.subscribe, guard.getSnapshot);
  return (
    <OperatorExitGuardContext value={guard}>
      {children}
      {displayed && (
        <ExitConfirmationDialog
          open={shown !== null}
          action={displayed.action}
          hasPendingSync={displayed.step === 'sync'}
          hasPublishedLiveEventRisk={displayed.step === 'live'}
          eventToken={eventToken}
          handleAccept={guard.accept}
          handleClose={guard.cancel}
          handleEntered={guard.dialogEntered}
          handleExited={guard.dialogExited}
        />
      )}
    </OperatorExitGuardContext>
  );
}

/**
 * Without an event token, both live flags are false, but pending sync still counts.
 */
function useExitConditions(event_token: string | null): ExitConditions {
  const { realmSyncStatus } = useSubscription();
  const { eventConfig } = useAppConfiguration();
  const { data } = useQuery(
    GetRacesListDocument,
    event_token
      ? { variables: { event_token, include_all: true }, fetchPolicy: 'cache-and-network' }
      : skipToken,
  );
  // Until the query has delivered a list, no race counts as being timed.
  const races = Array.isArray(data?.getRacesList) ? data.getRacesList : [];
  return {
    hasLiveEventRisk: event_token !== null && hasLiveEventRisk(eventConfig, races),
    isTiming: event_token !== null && isTiming(races),
    hasPendingSync: classifySyncStatus(realmSyncStatus).pending,
  };
}

function useConditions(
  guard: ExitGuard,
  { hasLiveEventRisk, isTiming, hasPendingSync }: ExitConditions,
): void {
  // The conditions object is new on each render, so the effect depends on its three flags instead
  // and runs only when one of them changes.
  useEffect(
    () => guard.setConditions({ hasLiveEventRisk, isTiming, hasPendingSync }),
    [guard, hasLiveEventRisk, isTiming, hasPendingSync],
  );
}

/** Once the page has reported that it is ready, the main process asks it before closing the window. */
function useWindowClose(guard: ExitGuard, { hasLiveEventRisk, hasPendingSync }: ExitConditions): void {
  useEffect(() => {
    if (!desktopBridge) return;
    desktopBridge.markAppCloseGuardReady().catch(() => {});
    return desktopBridge.onAppCloseRequested(guard.closeRequested);
  }, [guard, hasLiveEventRisk, hasPendingSync]);
}

function useLeavePageQuestion(hasLiveEventRisk: boolean): void {
  useEffect(() => {
    // The desktop app asks through the close request instead. In a browser, only a live event risk
    // triggers the question; pending sync does not.
    if (isDesktopApp || !hasLiveEventRisk) return;
    const askToStay = (event: BeforeUnloadEvent) => {
      event.preventDefault();
      event.returnValue = '';
    };
    window.addEventListener('beforeunload', askToStay);
    return () => window.removeEventListener('beforeunload', askToStay);
  }, [hasLiveEventRisk]);
}
