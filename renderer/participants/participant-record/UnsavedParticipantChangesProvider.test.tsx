/*
 * Drives the close question the way a tab would. A probe component copies the guard from the
 * context into a variable, and the tests call requestClose and register on it, then answer through
 * the buttons of the dialog. The save mock stays pending until finishSave is called, which lets a
 * test act in the middle of a save.
 */
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { beforeEach, expect, it, vi } from 'vitest';
import { isBackendReachableVar } from '../../data/backendConnection';
import {
  useUnsavedParticipantChanges,
  type UnsavedParticipantChanges,
} from '../../tabs/unsavedParticipantChanges';
import { renderInPage } from '../../testing/renderInPage';
import { UnsavedParticipantChangesProvider } from './UnsavedParticipantChangesProvider';

let guard: UnsavedParticipantChanges;
function Tabs() {
  guard = useUnsavedParticipantChanges()!;
  return null;
}

let finishSave: (isSaved: boolean) => void;
const save = vi.fn(() => new Promise<boolean>((resolve) => (finishSave = resolve)));
const close = vi.fn();
const closeNext = vi.fn();

beforeEach(() => {
  // Also removes the implementation that one test gives to close, while save keeps the one passed
  // to vi.fn.
  vi.resetAllMocks();
  renderInPage(
    <UnsavedParticipantChangesProvider>
      <Tabs />
    </UnsavedParticipantChangesProvider>,
  );
  // Vitest runs a function returned from beforeEach after the test.
  return cleanup;
});

const button = (name: string) => screen.findByRole<HTMLButtonElement>('button', { name });
const press = async (name: string) => userEvent.click(await button(name));
const closed = () => waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());

it('asks before closing if there are unsaved edits', async () => {
  // Without edits there is no question, and the callback runs at once.
  guard.requestClose('a', close, false);
  expect(close).toHaveBeenCalledOnce();

  await act(async () => guard.requestClose('a', close, true));
  // Nothing is registered under "a", so there is no save method to offer.
  expect((await button('Save')).disabled).toBe(true);
  await press('Cancel');
  await closed();
  expect(close).toHaveBeenCalledOnce();

  await act(async () => guard.requestClose('a', close, true));
  // The second request replaces the first, so discarding closes only "b" and both counts end at 1.
  await act(async () => guard.requestClose('b', closeNext, true));
  await press('Discard');
  await closed();
  expect([close, closeNext].map((call) => call.mock.calls.length)).toEqual([1, 1]);
});

it('does not close the participant if saving fails', async () => {
  let unregisterOld = () => {};
  act(() => {
    unregisterOld = guard.register('a', { ready: false, hasEdits: true, save });
    guard.register('a', { ready: true, hasEdits: true, save });
  });
  // Unregistering the older entry must leave the newer one under the same id, or Save would be
  // disabled below.
  act(() => unregisterOld());
  // Closing "a" immediately asks about "b", as when several tabs are closed in turn.
  close.mockImplementation(() => guard.requestClose('b', closeNext, true));

  await act(async () => guard.requestClose('a', close, true));
  await press('Save');
  await button('Saving...');
  // Neither Escape nor a further request has an effect while the save runs, not even a request
  // without edits. Both counts therefore stay at 0.
  await userEvent.keyboard('{Escape}');
  await act(async () => guard.requestClose('b', closeNext, false));
  await act(async () => finishSave(false));
  await screen.findByText('Could not save participant changes. Your changes are still available.');
  expect([close, closeNext].map((call) => call.mock.calls.length)).toEqual([0, 0]);

  await press('Save');
  // Success closes "a", whose callback opens the question for "b"; the next Discard belongs to
  // "b". The two saves are the failed one and its repetition.
  await act(async () => finishSave(true));
  expect(close).toHaveBeenCalledOnce();
  await press('Discard');
  expect(closeNext).toHaveBeenCalledOnce();
  expect(save).toHaveBeenCalledTimes(2);
});

it('closes the question if a save that was already running succeeds', async () => {
  act(() => void guard.register('a', { ready: true, hasEdits: true, save }));
  await act(async () => guard.requestClose('a', close, true));
  await button('Save');
  // Registering again without edits stands for a save that finished elsewhere. It closes the
  // question and the participant without a click.
  act(() => void guard.register('a', { ready: true, hasEdits: false, save }));
  await closed();
  expect(close).toHaveBeenCalledOnce();
});

it('lets the operator choose again if the backend stops responding during a save', async () => {
  act(() => void guard.register('a', { ready: true, hasEdits: true, save }));
  await act(async () => guard.requestClose('a', close, true));
  await press('Save');
  await button('Saving...');
  // Losing the backend ends the wait, so Discard works again. The late success afterwards must not
  // close the participant a second time.
  await act(async () => isBackendReachableVar(false));
  isBackendReachableVar(true);
  await press('Discard');
  await act(async () => finishSave(true));
  expect(close).toHaveBeenCalledOnce();
});
