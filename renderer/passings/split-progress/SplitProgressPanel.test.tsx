import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { summarizeCheckpointGroup } from './splitProgressModel';
import { SplitProgressPanel } from './SplitProgressPanel';

const split = (crossedCount: number, expectedCount: number | null) =>
  ({
    crossedCount,
    expectedCount,
    notCrossedCount: expectedCount && expectedCount - crossedCount,
  }) as CheckpointProgressRow;

it.each([
  [[split(4, 10), split(1, 5)], 'Gate • Crossed: 5 • Not crossed: 10 • 33%'],
  [[split(0, 0), split(7, null)], 'Gate • Crossed: 0 • Not crossed: 0 • 0% • Open-ended: 7'],
  [[split(7, null)], 'Gate • Crossings: 7 • Open-ended'],
])('summarizes the splits of a checkpoint: %#', (rows, tooltip) => {
  expect(summarizeCheckpointGroup('Gate', rows, (key) => key).tooltip).toBe(tooltip);
});

it('keeps the confirmation open after a connection error', async () => {
  const resetCheckpoint = vi
    .fn()
    .mockRejectedValueOnce(new Error('No line'))
    .mockReturnValue('CheckpointIsProcessingPassings');
  const onResetSuccess = vi.fn();
  const groups = [{ checkpointToken: 'C', checkpointName: 'Gate', processPassings: false, rows: [] }];
  renderInPage(
    <SplitProgressPanel
      checkpointGroups={groups}
      eventToken="E"
      raceToken="R"
      onResetSuccess={onResetSuccess}
    />,
    {
      backend: new FakeBackend({ resetCheckpoint }),
    },
  );

  fireEvent.click(screen.getByRole('button', { name: 'Reset checkpoint' }));
  fireEvent.click(screen.getByText('Accept'));
  await screen.findByText('No line');
  fireEvent.click(await screen.findByText('Accept'));
  await screen.findByText('Disable checkpoint processing before resetting it');
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
  expect(resetCheckpoint.mock.lastCall![0]).toEqual({
    event_token: 'E',
    checkpoint_token: 'C',
    race_token: 'R',
  });
  expect(onResetSuccess).not.toHaveBeenCalled();
});
