/*
 * Runs the checkpoint dialog hook against a fake backend with the toast functions mocked, so a
 * test reads the outcome from the mocks and from the hook's returned state. Each test opens the
 * dialog with a checkpoint or with null, then drives it through the run helper, one step at a
 * time. The mocks live at module level and are shared, so their recorded calls are cleared before
 * each test.
 */
import { act } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { EventDataProvider } from '../../data/event/EventDataProvider';
import type { Checkpoint } from '../../domain/generated/records';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useCheckpointDialog } from './useCheckpointDialog';

// Vitest hoists this above the imports, so the hook under test gets the same mocked toasts as the
// assertions below.
vi.mock('../../ui/toasts/toasts', () => ({ showErrorToast: vi.fn(), showSuccessToast: vi.fn() }));

/**
 * The keys of the three mocks are also the mutation names in the table below, which picks the mock
 * to program by that name.
 */
const answers = {
  newCheckpoint: vi.fn(),
  saveCheckpoint: vi.fn(),
  deleteCheckpoint: vi.fn(),
  getEventConfiguration: () => null,
};
const handleClose = vi.fn();
const setCheckpointToEdit = vi.fn();

// Clearing drops the recorded calls but keeps a return value set by an earlier test.
beforeEach(() => void vi.clearAllMocks());

function openDialog(checkpointToEdit: Checkpoint | null) {
  const backend = new FakeBackend(answers);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <EventDataProvider event_token="E">{children}</EventDataProvider>
  );
  const props = { event_token: 'E', open: true, checkpointToEdit, setCheckpointToEdit, handleClose };
  const { result } = renderHookInPage(() => useCheckpointDialog(props), { backend, wrapper });
  // Reads result.current at the time of the call, so each run uses the functions of the latest
  // render. A change and a save that depends on it need separate runs, because save closes over
  // the details of its own render.
  const run = (action: (dialog: typeof result.current) => unknown) =>
    act(async () => {
      await action(result.current);
    });
  return { result, run };
}

it('sends nothing if a field is invalid', async () => {
  const { result, run } = openDialog(null);
  // The decimal comma makes the latitude invalid, while the name is filled in.
  await run(({ change }) => change({ checkpointName: 'Bridge', latitude: '40,4' }));
  await run(({ save }) => save());
  expect(result.current.problems.latitude).toBe('Latitude must be a number');
  expect(answers.newCheckpoint).not.toHaveBeenCalled();
  // The message goes away on the change itself, without another save.
  await run(({ change }) => change({ latitude: '40.4' }));
  expect(result.current.problems.latitude).toBe('');
});

/**
 * Has process_passings so that the last test can check that this field is left out of the request.
 */
const bridge = { checkpoint_token: 'C', name: 'Bridge', process_passings: false };

it.each([
  { mutation: 'newCheckpoint', answer: 'SUCCESS' },
  { mutation: 'newCheckpoint', answer: 'TooManyCheckpoints', isRefused: true },
  { mutation: 'saveCheckpoint', answer: 'SUCCESS' },
  { mutation: 'saveCheckpoint', answer: 'NothingToSave' },
  { mutation: 'saveCheckpoint', answer: 'CheckpointIsLocked', isRefused: true },
  { mutation: 'deleteCheckpoint', answer: 'SUCCESS' },
  { mutation: 'deleteCheckpoint', answer: 'CheckpointInUse', isRefused: true },
] as const)(
  'reports success or an error after $mutation returns $answer',
  async ({ mutation, answer, ...expected }) => {
    // Only the refused rows have the key, so its presence alone tells the two outcomes apart.
    const isRefused = 'isRefused' in expected;
    answers[mutation].mockReturnValue(answer);
    const { result, run } = openDialog(mutation === 'newCheckpoint' ? null : bridge);
    // Gives the form a value that differs from both the stored name and an empty form, so the last
    // assertion can tell kept input from a reset.
    await run(({ change }) => change({ checkpointName: 'Old bridge' }));
    await run(({ save, deleteCheckpoint }) =>
      mutation === 'deleteCheckpoint' ? deleteCheckpoint() : save(),
    );

    expect(vi.mocked(showErrorToast).mock.calls).toEqual(isRefused ? [[answer]] : []);
    expect(showSuccessToast).toHaveBeenCalledTimes(isRefused ? 0 : 1);
    // A refused creation closes the dialog too, whereas a refused save or deletion leaves it open.
    const isClosed = !isRefused || mutation === 'newCheckpoint';
    expect(handleClose).toHaveBeenCalledTimes(isClosed ? 1 : 0);
    // The prop still holds the bridge after a success, because its setter is a mock. The name is
    // empty all the same, since the hook refills the form only when the prop changes.
    expect(result.current.details.checkpointName).toBe(isRefused ? 'Old bridge' : '');
  },
);

it('does not send fields that are not in the dialog', async () => {
  const { run } = openDialog(bridge);
  await run(({ save }) => save());
  const sent = answers.saveCheckpoint.mock.lastCall![0] as { checkpoint: object };
  expect(sent).toMatchObject({ checkpoint_token: 'C', checkpoint: { name: 'Bridge' } });
  expect(sent.checkpoint).not.toHaveProperty('process_passings');
});
