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
  const question = () => {
    const { shown } = guard.getSnapshot();
    return shown && `${shown.action}: ${shown.step}`;
  };
  return { guard, question };
}

beforeEach(() => vi.clearAllMocks());

describe('leaving from a screen', () => {
  it.each<[ExitAction, typeof nothing, string | null]>([
    ['select-event', nothing, null],
    ['select-event', syncing, null],
    ['select-event', liveAndSyncing, 'select-event: live'],
    ['sign-out', nothing, null],
    ['sign-out', syncing, 'sign-out: sync'],
    ['sign-out', liveAndSyncing, 'sign-out: live'],
  ])('%s with %o shows the question %s', (action, conditions, expected) => {
    const { guard, question } = guardWith(conditions);
    guard.guardOperatorExit({ action, onConfirm: leave });
    expect(question()).toBe(expected);
    expect(leave).toHaveBeenCalledTimes(expected ? 0 : 1);
  });

  it('asks about the live event first, then about pending sync', () => {
    const { guard, question } = guardWith(liveAndSyncing);
    guard.guardOperatorExit({ action: 'sign-out', onConfirm: leave });
    guard.accept();
    expect(question()).toBeNull();
    expect(guard.getSnapshot().displayed?.step).toBe('live');

    guard.dialogExited();
    expect(question()).toBe('sign-out: sync');
    expect(leave).not.toHaveBeenCalled();
    guard.accept();
    guard.dialogExited();
    expect(leave).toHaveBeenCalledOnce();
    expect(guard.getSnapshot().displayed).toBeNull();
  });

  it('changes or closes the question when its reason changes, and does not leave', () => {
    const { guard, question } = guardWith(live);
    guard.guardOperatorExit({ action: 'sign-out', onConfirm: leave });
    guard.setConditions(syncing);
    expect(question()).toBe('sign-out: sync');
    guard.setConditions(nothing);
    expect(question()).toBeNull();
    guard.dialogExited();
    expect(leave).not.toHaveBeenCalled();
  });
});

describe('closing the window', () => {
  it('closes at once when nothing can be lost', () => {
    const { guard } = guardWith(nothing);
    guard.closeRequested();
    expect(closeApplication).toHaveBeenCalledOnce();
    expect(acknowledgeCloseRequest).not.toHaveBeenCalled();
  });

  it('asks while a race of an unpublished event is timed', () => {
    const { guard, question } = guardWith({ ...nothing, isTiming: true });
    guard.guardOperatorExit({ action: 'select-event', onConfirm: leave });
    expect(leave).toHaveBeenCalledOnce();
    guard.closeRequested();
    expect(question()).toBe('app-close: live');
    expect(closeApplication).not.toHaveBeenCalled();
  });

  it('acknowledges the request once, even if the question closes before it is visible', () => {
    const { guard } = guardWith(syncing);
    guard.closeRequested();
    expect(acknowledgeCloseRequest).not.toHaveBeenCalled();
    guard.cancel();
    guard.dialogExited();
    expect(acknowledgeCloseRequest).toHaveBeenCalledOnce();

    guard.closeRequested();
    guard.setConditions(nothing);
    expect(acknowledgeCloseRequest).toHaveBeenCalledTimes(2);
    expect(closeApplication).not.toHaveBeenCalled();
  });

  it('replaces a question that is already open, and acknowledges at once', () => {
    const { guard, question } = guardWith(live);
    guard.guardOperatorExit({ action: 'select-event', onConfirm: leave });
    guard.dialogEntered();
    guard.closeRequested();
    expect(question()).toBe('app-close: live');
    expect(acknowledgeCloseRequest).toHaveBeenCalledOnce();
    guard.accept();
    expect(closeApplication).toHaveBeenCalledOnce();
    expect(leave).not.toHaveBeenCalled();
  });

  it('closes if the sync ends while the first question fades out', () => {
    const { guard } = guardWith(liveAndSyncing);
    guard.closeRequested();
    guard.dialogEntered();
    guard.accept();
    guard.setConditions(live);
    expect(closeApplication).not.toHaveBeenCalled();
    guard.dialogExited();
    expect(closeApplication).toHaveBeenCalledOnce();
  });

  it('asks about unsaved work before it asks about the live event', () => {
    const { guard, question } = guardWith(live);
    let proceed = () => {};
    const removeGuard = guard.guardUnsavedWork((next) => (proceed = next));
    guard.closeRequested();
    expect([question(), acknowledgeCloseRequest.mock.calls.length]).toEqual([null, 1]);
    proceed();
    expect(question()).toBe('app-close: live');

    guard.setConditions(nothing);
    removeGuard();
    guard.closeRequested();
    expect(closeApplication).toHaveBeenCalledOnce();
  });
});
