import { ValueStore } from '../../domain/stores/storeProtocol';

export type ExitAction = 'app-close' | 'select-event' | 'sign-out';

export type ExitStep = 'live' | 'sync';

export interface ExitGuardRequest {
  action: ExitAction;
  step: ExitStep;
  onConfirm?: () => void;
}

export interface ExitConditions {
  hasLiveEventRisk: boolean;
  /** Whether a race is being timed, even if the event is not published. */
  isTiming: boolean;
  hasPendingSync: boolean;
}

interface ExitDialog {
  shown: ExitGuardRequest | null;
  displayed: ExitGuardRequest | null;
}

interface MainProcess {
  /** Reports that the page handles the close request. Otherwise, the main process soon shows its own dialog. */
  acknowledgeCloseRequest: () => void;
  closeApplication: () => void;
}

/** Calls `proceed` unless the operator chooses to stay. */
type UnsavedWorkQuestion = (proceed: () => void) => void;

const proceedAtOnce: UnsavedWorkQuestion = (proceed) => proceed();

export type ExitGuard = ReturnType<typeof createExitGuard>;

/**
 * Decides whether the operator may leave at once or has to confirm first. `shown` is the open question. `displayed` is
 * the question whose texts are still visible while the dialog fades out.
 */
export function createExitGuard({ acknowledgeCloseRequest, closeApplication }: MainProcess) {
  let conditions: ExitConditions = { hasLiveEventRisk: false, isTiming: false, hasPendingSync: false };
  const dialog = new ValueStore<ExitDialog>('ExitGuard', { shown: null, displayed: null });
  /** The question about pending sync, to be shown after the question about the live event. */
  let deferred: ExitGuardRequest | null = null;
  let dialogEntered = false;
  let isCloseRequestPending = false;
  let askAboutUnsavedWork = proceedAtOnce;

  function neededStep(action: ExitAction): ExitStep | null {
    if (conditions.hasLiveEventRisk || (action === 'app-close' && conditions.isTiming)) return 'live';
    return action !== 'select-event' && conditions.hasPendingSync ? 'sync' : null;
  }

  function acknowledge(): void {
    if (!isCloseRequestPending) return;
    isCloseRequestPending = false;
    acknowledgeCloseRequest();
  }

  function show(request: ExitGuardRequest): void {
    dialog.setSnapshot({ shown: request, displayed: request });
  }

  /** A close request is acknowledged even if its question was never visible. */
  function clearShown(): void {
    dialog.setSnapshot({ ...dialog.getSnapshot(), shown: null });
    acknowledge();
  }

  function closeWindow(): void {
    const step = neededStep('app-close');
    if (!step) return closeApplication();
    isCloseRequestPending = true;
    show({ action: 'app-close', step });
    if (dialogEntered) acknowledge();
  }

  function leave({ action, onConfirm }: ExitGuardRequest): void {
    if (action === 'app-close') closeApplication();
    else onConfirm?.();
  }

  return {
    getSnapshot: dialog.getSnapshot,
    subscribe: dialog.subscribe,

    /** Runs `onConfirm` at once, or after the operator has confirmed. */
    guardOperatorExit({ action, onConfirm }: { action: ExitAction; onConfirm: () => void }): void {
      const step = neededStep(action);
      if (step) show({ action, step, onConfirm });
      else onConfirm();
    },

    /** Lets the open workspace ask about unsaved work before the window closes. Returns a cleanup function. */
    guardUnsavedWork(ask: UnsavedWorkQuestion): () => void {
      askAboutUnsavedWork = ask;
      return () => (askAboutUnsavedWork = proceedAtOnce);
    },

    closeRequested(): void {
      let isAsked = true;
      askAboutUnsavedWork(() => {
        isAsked = false;
        closeWindow();
      });
      if (isAsked) acknowledgeCloseRequest();
    },

    /**
     * Updates the open question, or closes it if nothing can be lost any more. The operator then stays in the event.
     */
    setConditions(next: ExitConditions): void {
      conditions = next;
      const { shown } = dialog.getSnapshot();
      if (!shown) return;

      const step = neededStep(shown.action);
      if (!step) {
        deferred = null;
        clearShown();
      } else if (step !== shown.step) {
        show({ ...shown, step });
      }
    },

    accept(): void {
      const request = dialog.getSnapshot().shown;
      if (!request) return;
      clearShown();
      const asksAboutSync =
        request.step === 'live' && request.action !== 'select-event' && conditions.hasPendingSync;
      if (asksAboutSync) deferred = { ...request, step: 'sync' };
      else leave(request);
    },

    cancel(): void {
      deferred = null;
      clearShown();
    },

    dialogEntered(): void {
      dialogEntered = true;
      acknowledge();
    },

    dialogExited(): void {
      dialogEntered = false;
      const next = deferred;
      deferred = null;
      if (next && conditions.hasPendingSync) return show(next);
      if (!dialog.getSnapshot().shown) dialog.setSnapshot({ shown: null, displayed: null });
      if (next) leave(next);
    },
  };
}
