import { ApolloProvider } from '@apollo/client/react';
import { act, renderHook } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { showErrorToast, showSuccessToast } from '../../data/toasts';
import type { Checkpoint } from '../../domain/generated/records';
import { EventDataProvider } from '../../domain/stores/EventDataProvider';
import { FakeBackend } from '../../domain/stores/testing/fakeBackend';
import { useCheckpointDialog } from './useCheckpointDialog';

vi.mock('../../data/toasts', () => ({ showErrorToast: vi.fn(), showSuccessToast: vi.fn() }));

const answers = { newCheckpoint: vi.fn(), saveCheckpoint: vi.fn(), getEventConfiguration: () => null };
const handleClose = vi.fn();
const setCheckpointToEdit = vi.fn();

beforeEach(() => void vi.clearAllMocks());

function openDialog(checkpointToEdit: Checkpoint | null) {
  const backend = new FakeBackend(answers);
  const wrapper = ({ children }: { children: ReactNode }) => (
    <ApolloProvider client={backend.client}>
      <EventDataProvider event_token="E">{children}</EventDataProvider>
    </ApolloProvider>
  );
  const props = { event_token: 'E', open: true, checkpointToEdit, setCheckpointToEdit, handleClose };
  const { result } = renderHook(() => useCheckpointDialog(props), { wrapper });
  const run = (action: (dialog: typeof result.current) => unknown) =>
    act(async () => {
      await action(result.current);
    });
  return { result, run };
}

it('a refused new checkpoint closes the dialog with the reason, and comes back as it was typed', async () => {
  answers.newCheckpoint.mockReturnValue('TooManyCheckpoints');
  const { result, run } = openDialog(null);
  await run(({ change }) => change({ checkpointName: 'Bridge', latitude: '40,4' }));
  await run(({ save }) => save());
  expect(result.current.problems.latitude).toBe('Latitude must be a number');
  expect(answers.newCheckpoint).not.toHaveBeenCalled();

  await run(({ change }) => change({ latitude: '40.4' }));
  expect(result.current.problems.latitude).toBe('');
  await run(({ save }) => save());
  expect(showErrorToast).toHaveBeenCalledWith('TooManyCheckpoints');
  expect(handleClose).toHaveBeenCalledOnce();
  expect(result.current.details.checkpointName).toBe('Bridge');
});

it.each([
  ['SUCCESS', true],
  ['NothingToSave', true],
  ['CheckpointIsLocked', false],
])('a save that answers %s ends the dialog: %s', async (answer, isEnded) => {
  answers.saveCheckpoint.mockReturnValue(answer);
  const { run } = openDialog({ checkpoint_token: 'C', name: 'Bridge', process_passings: false });
  await run(({ save }) => save());
  expect(answers.saveCheckpoint.mock.lastCall![0]).toMatchObject({ checkpoint_token: 'C' });
  const { checkpoint } = answers.saveCheckpoint.mock.lastCall![0] as { checkpoint: object };
  expect(checkpoint).not.toHaveProperty('process_passings');
  expect(handleClose).toHaveBeenCalledTimes(isEnded ? 1 : 0);
  expect(showSuccessToast).toHaveBeenCalledTimes(isEnded ? 1 : 0);
});
