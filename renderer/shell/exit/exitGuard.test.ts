/*
 * Exercises the exit guard without React or a real dialog. Each test sets the exit conditions,
 * then makes the calls that screens, the dialog and the main process would make, in their real
 * order. Results are read from the guard's snapshot and from three mocks shared by all tests,
 * which is why their calls are cleared before each test.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createExitGuard, type ExitAction } from './exitGuard';

const acknowledgeCloseRequest = vi.fn();
const closeApplication = vi.fn();
const leave = vi.fn();

const nothing = { hasLiveEventRisk: false, isTiming: false, hasPendingSync: false };
const syncing = { hasLiveEventRisk: false, isTiming: false, hasPendingSync: true };
const live = { hasLiveEventRisk: true, isTiming: false, hasPendingSync: false };
const liveAndSyncing = { hasLiveEventRisk: true, isTiming: false, hasPendingSync: true };

function guardWith(conditions: typeof nothing) {
  const guard = createExitGuard({ acknowledgeCloseRequest, closeApplication });
  guard.setConditions(conditions);
  // Reads the snapshot anew on each call and condenses it to a string such as `sign-out: sync`, or
  // null if no question is open.
  const question = () => {
    const { shown } = guard.getSnapshot();
    return shown && `${shown.action}: ${shown.step}`;
  };
  return { guard, question };
}

beforeEach(() => vi.clearAllMocks());

describe('leaving the event from a screen', () => {
  it.each<[ExitAction, typeof nothing, string | null]>([
    ['select-event', nothing, null],
    ['select-event', syncing, null],
    ['select-event', liveAndSyncing, 'select-event: live'],
    ['sign-out', nothing, null],
    ['sign-out', syncing, 'sign-out: sync'],
    ['sign-out', liveAndSyncing, 'sign-out: live'],
  ])(
    'asks for confirmation only if leaving interrupts a live event or the synchronization (%s, %o): %s',
    (action, conditions, expected) => {
      const { guard, question } = guardWith(conditions);
      guard.guardOperatorExit({ action, onConfirm: leave });
      expect(question()).toBe(expected);
      // A row without an expected question must leave at once, and a row with one must not leave
      // yet.
      expect(leave).toHaveBeenCalledTimes(expected ? 0 : 1);
    },
  );

  it('asks about the live event first, then about changes that are not synchronized', () => {
    const { guard, question } = guardWith(liveAndSyncing);
    guard.guardOperatorExit({ action: 'sign-out', onConfirm: leave });
    guard.accept();
    expect(question()).toBeNull();
    // The live texts stay in `displayed` during the fade-out. The sync question waits for
    // `dialogExited`, so the texts do not change in view.
    expect(guard.getSnapshot().displayed?.step).toBe('live');

    guard.dialogExited();
    expect(question()).toBe('sign-out: sync');
    expect(leave).not.toHaveBeenCalled();
    // This question is about sync, so accepting it leaves immediately. The `dialogExited` call
    // after it only clears `displayed`.
    guard.accept();
    guard.dialogExited();
    expect(leave).toHaveBeenCalledOnce();
    expect(guard.getSnapshot().displayed).toBeNull();
  });

  it('updates an open question when its reason changes', () => {
    const { guard, question } = guardWith(live);
    guard.guardOperatorExit({ action: 'sign-out', onConfirm: leave });
    guard.setConditions(syncing);
    expect(question()).toBe('sign-out: sync');
    guard.setConditions(nothing);
    // Once the reason is gone, the question closes but the operator stays: a vanished reason does
    // not count as consent to leave.
    expect(question()).toBeNull();
    guard.dialogExited();
    expect(leave).not.toHaveBeenCalled();
  });
});

describe('closing the window', () => {
  it('closes the application immediately if nothing can be lost', () => {
    const { guard } = guardWith(nothing);
    guard.closeRequested();
    expect(closeApplication).toHaveBeenCalledOnce();
    expect(acknowledgeCloseRequest).not.toHaveBeenCalled();
  });

  it('asks for confirmation while a race is being timed, even if the event is not published', () => {
    // Timing alone matters only for closing the application, so the same conditions let
    // `select-event` through and stop `app-close`.
    const { guard, question } = guardWith({ ...nothing, isTiming: true });
    guard.guardOperatorExit({ action: 'select-event', onConfirm: leave });
    expect(leave).toHaveBeenCalledOnce();
    guard.closeRequested();
    expect(question()).toBe('app-close: live');
    expect(closeApplication).not.toHaveBeenCalled();
  });

  it('acknowledges each close request exactly once, even if its question never becomes visible', () => {
    const { guard } = guardWith(syncing);
    guard.closeRequested();
    // The dialog has not reported `dialogEntered`, so the acknowledgement is still owed. `cancel`
    // then delivers it, and `dialogExited` must not add a second one.
    expect(acknowledgeCloseRequest).not.toHaveBeenCalled();
    guard.cancel();
    guard.dialogExited();
    expect(acknowledgeCloseRequest).toHaveBeenCalledOnce();

    guard.closeRequested();
    // Closes the open question because its reason is gone, which also settles the second request.
    // The total is therefore two, and the application stays open.
    guard.setConditions(nothing);
    expect(acknowledgeCloseRequest).toHaveBeenCalledTimes(2);
    expect(closeApplication).not.toHaveBeenCalled();
  });

  it('replaces an open question about leaving the event', () => {
    const { guard, question } = guardWith(live);
    guard.guardOperatorExit({ action: 'select-event', onConfirm: leave });
    // The dialog is already visible when the close request arrives and will not enter again, so
    // the guard has to acknowledge the request at once.
    guard.dialogEntered();
    guard.closeRequested();
    expect(question()).toBe('app-close: live');
    expect(acknowledgeCloseRequest).toHaveBeenCalledOnce();
    guard.accept();
    expect(closeApplication).toHaveBeenCalledOnce();
    expect(leave).not.toHaveBeenCalled();
  });

  it('closes without a second question if the synchronization has finished in the meantime', () => {
    const { guard } = guardWith(liveAndSyncing);
    guard.closeRequested();
    guard.dialogEntered();
    guard.accept();
    // The sync question is deferred at this point and no question is open, so the change takes
    // effect only in `dialogExited`, which finds nothing pending and closes the application.
    guard.setConditions(live);
    expect(closeApplication).not.toHaveBeenCalled();
    guard.dialogExited();
    expect(closeApplication).toHaveBeenCalledOnce();
  });

  it('asks about unsaved work before it asks about the live event', () => {
    const { guard, question } = guardWith(live);
    let proceed = () => {};
    // Keeps `proceed` for later, like a dialog that waits for an answer. Because it is not called
    // during `closeRequested`, the guard acknowledges the request immediately.
    const removeGuard = guard.guardUnsavedWork((next) => (proceed = next));
    guard.closeRequested();
    expect([question(), acknowledgeCloseRequest.mock.calls.length]).toEqual([null, 1]);
    proceed();
    expect(question()).toBe('app-close: live');

    guard.setConditions(nothing);
    // After the cleanup, `closeRequested` no longer calls the captured question and closes the
    // application directly.
    removeGuard();
    guard.closeRequested();
    expect(closeApplication).toHaveBeenCalledOnce();
  });
});
