import { ValueStore } from '../../domain/stores/storeProtocol';

export type ExitAction = 'app-close' | 'select-event' | 'sign-out';

/** Why leaving needs a question: live race work, or changes that the cloud does not have yet. */
export type ExitStep = 'live' | 'sync';

export interface ExitRequest {
  action: ExitAction;
  step: ExitStep;
  onConfirm?: () => void;
}

export interface ExitConditions {
  hasLiveEventRisk: boolean;
  /** Also of an event that is not published. */
  isTiming: boolean;
  hasPendingSync: boolean;
}

interface ExitDialog {
  shown: ExitRequest | null;
  displayed: ExitRequest | null;
}

interface MainProcess {
  /** The operator sees the question about closing. */
  acknowledgeCloseRequest: () => void;
  closeApplication: () => void;
}

/** Goes on once the operator keeps nothing unsaved; not at all when he stays. */
type UnsavedWorkQuestion = (goOn: () => void) => void;

const goOnAtOnce: UnsavedWorkQuestion = (goOn) => goOn();

export type ExitGuard = ReturnType<typeof createExitGuard>;

/**
 * Decides whether the operator may leave at once or is asked first, and follows the dialog
 * that asks: `shown` is its question, `displayed` keeps the texts while it fades out.
 */
export function createExitGuard({ acknowledgeCloseRequest, closeApplication }: MainProcess) {
  let conditions: ExitConditions = { hasLiveEventRisk: false, isTiming: false, hasPendingSync: false };
  const dialog = new ValueStore<ExitDialog>('ExitGuard', { shown: null, displayed: null });
  /** The question about pending sync that follows the one about live work. */
  let deferred: ExitRequest | null = null;
  let dialogEntered = false;
  let closeRequestWaits = false;
  let askAboutUnsavedWork = goOnAtOnce;

  function neededStep(action: ExitAction): ExitStep | null {
    if (conditions.hasLiveEventRisk || (action === 'app-close' && conditions.isTiming)) return 'live';
    return action !== 'select-event' && conditions.hasPendingSync ? 'sync' : null;
  }

  function acknowledge(): void {
    if (!closeRequestWaits) return;
    closeRequestWaits = false;
    acknowledgeCloseRequest();
  }

  function show(request: ExitRequest): void {
    dialog.setSnapshot({ shown: request, displayed: request });
  }

  /** Also a question that goes before it was seen was answered: the page is alive. */
  function clearShown(): void {
    dialog.setSnapshot({ ...dialog.getSnapshot(), shown: null });
    acknowledge();
  }

  function closeWindow(): void {
    const step = neededStep('app-close');
    if (!step) return closeApplication();
    closeRequestWaits = true;
    show({ action: 'app-close', step });
    if (dialogEntered) acknowledge();
  }

  function carryOut({ action, onConfirm }: ExitRequest): void {
    if (action === 'app-close') closeApplication();
    else onConfirm?.();
  }

  return {
    getSnapshot: dialog.getSnapshot,
    subscribe: dialog.subscribe,

    /** The way out for screens: carries the exit out at once, or after the operator agreed. */
    guardOperatorExit({ action, onConfirm }: { action: ExitAction; onConfirm: () => void }): void {
      const step = neededStep(action);
      if (step) show({ action, step, onConfirm });
      else onConfirm();
    },

    /** The open workspace has its say before the window closes. Answers the operation that takes this back. */
    guardUnsavedWork(ask: UnsavedWorkQuestion): () => void {
      askAboutUnsavedWork = ask;
      return () => (askAboutUnsavedWork = goOnAtOnce);
    },

    /** The operator closes the window. */
    closeRequested(): void {
      let isAsked = true;
      askAboutUnsavedWork(() => {
        isAsked = false;
        closeWindow();
      });
      if (isAsked) acknowledgeCloseRequest();
    },

    /** A question whose reason has ended goes away, and the exit is not carried out. */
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
      else carryOut(request);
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
      if (next) carryOut(next);
    },
  };
}
