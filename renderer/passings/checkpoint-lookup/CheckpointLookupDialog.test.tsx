/*
 * Checks that the lookup dialog drops its list when the request for another split fails. A fake
 * backend records the split and offset of each request, reports 250 participants in total, and
 * returns an error for the split `Ten`. The test starts with all splits, moves to the second page
 * and then switches to the failing split.
 */
import { screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { expect, it } from 'vitest';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { CheckpointLookupDialog } from './CheckpointLookupDialog';

const row = (id: string) => ({ id, raceName: id, timingFormat: 'CLASSICAL', splitType: 'FINISH' });

it("hides the previous split's participants if the next split cannot be loaded", async () => {
  const asked: unknown[] = [];
  const backend = new FakeBackend({
    getEventDashboardCheckpointLookupPage: ({ row_id, offset }) => {
      asked.push([row_id, offset]);
      if (row_id === 'Ten') return new Error('offline');
      const entries = [{ id: 'entry', bib: '12', status: 'CROSSED', participantName: 'Ana' }];
      return JSON.stringify({ entries, total_count: 250, status_counts: { CROSSED: 250 } });
    },
  });
  const rows = [row('Five'), row('Ten')] as CheckpointProgressRow[];
  renderInPage(
    <CheckpointLookupDialog
      open
      group={{ checkpointToken: 'gate', checkpointName: 'Gate', rows }}
      eventToken="E"
      serverLookupEnabled
      onClose={() => undefined}
    />,
    { backend },
  );
  await screen.findByText('#12');
  await userEvent.click(screen.getByRole('button', { name: 'Next' }));
  // The second page starts at offset 100. No split is chosen yet, so the split is null.
  expect(asked.at(-1)).toEqual([null, 100]);

  await userEvent.click(screen.getByRole('combobox', { name: 'Split' }));
  await userEvent.click(screen.getByRole('option', { name: 'Ten • Finish' }));
  await screen.findByText('Could not refresh results');
  // Choosing a split goes back to the first page, so the offset falls from 100 to 0.
  expect(asked.at(-1)).toEqual(['Ten', 0]);
  expect(screen.queryByText('#12')).toBeNull();
});
