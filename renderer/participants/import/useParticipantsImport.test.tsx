import { act, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { useParticipantsImport } from './useParticipantsImport';

const reportImport = vi.hoisted(() => vi.fn());
vi.mock('../../data/live/notifications/NotificationProvider', () => ({
  useNotification: () => ({ setImportParticipantsNotificationPayload: reportImport }),
}));

const DONE = JSON.stringify({ imported_new: [], updated: [], duplicated: [], not_imported: [] });

async function beginImport(rows: number, answer: (count: number, bibs: string[]) => unknown) {
  const onClose = vi.fn();
  const backend = new FakeBackend({
    newParticipantsFromList: ({ participants }) => {
      const bibs = (participants as { bib: string }[]).map(({ bib }) => bib);
      return answer(bibs.length, bibs);
    },
  });
  const { result, unmount } = renderHookInPage(() => useParticipantsImport('E', onClose), { backend });
  const lines = Array.from({ length: rows }, (_, bib) => `${bib};Ana\n`);
  act(() => result.current.setFiles([new File(['Bib;Name\n', ...lines], 'list.csv')]));
  for (let step = 0; step < 3; step += 1) {
    await waitFor(() => expect(result.current.canGoOn).toBe(true));
    act(() => result.current.next());
  }
  return { result, unmount, onClose, backend };
}

it('warns before the import about conflicts with stored participants and with the reference table', async () => {
  const backend = new FakeBackend({
    getParticipantsList: () => [{ bib: '7', name: 'Bo', lastname: 'Ray', race_token: 'A' }],
    getListedChipsOfOtherBibs: ({ listed }) =>
      (listed as { bib: string; chip_code: string }[]).map(({ bib, chip_code }) => `${bib}:${chip_code}`),
  });
  const { result } = renderHookInPage(() => useParticipantsImport('E', vi.fn()), { backend });
  act(() => {
    result.current.setRaceChoice('B');
    result.current.setFiles([new File(['Bib;Name;Chip\n7;Ana;C7\n8;Bo;'], 'list.csv')]);
  });
  for (let step = 0; step < 2; step += 1) {
    act(() => result.current.next());
    await waitFor(() => expect(result.current.canGoOn).toBe(true));
  }
  expect(result.current.conflicts.raceChanges).toEqual(['7 Bo Ray']);
  expect(result.current.chipsOfOtherBibs).toEqual(['7:C7', '8:']);
});

it('reports how many rows were stored if a batch fails', async () => {
  const { onClose } = await beginImport(1001, (count) => (count === 1000 ? DONE : '{"description":"ERROR"}'));
  await screen.findByText(/stopped after 1000 of 1001 rows/);
  expect(onClose).not.toHaveBeenCalled();
});

it('closes the wizard when the import finishes', async () => {
  const ends: ((answer: string) => void)[] = [];
  const answerLater = () => new Promise((resolve) => ends.push(resolve));
  const closed = await beginImport(1, answerLater);
  closed.unmount();
  const open = await beginImport(1, answerLater);
  await waitFor(() => expect(ends).toHaveLength(2));
  for (const end of ends) end(DONE);
  await waitFor(() => expect(open.onClose).toHaveBeenCalled());
  expect(closed.onClose).not.toHaveBeenCalled();
});

it('resends all rows with taken chips together, because the owner of a chip may be in another batch', async () => {
  const sent: string[][] = [];
  const { onClose } = await beginImport(1002, (_count, bibs) => {
    sent.push(bibs);
    const refused = sent.length > 2 ? [] : [{ bib: bibs[0], chip: 'E1', reason: 'TAKEN_CHIP' }];
    const updated = sent.length > 2 ? bibs : bibs.slice(1);
    return JSON.stringify({ imported_new: [], updated, duplicated: [], not_imported: refused });
  });
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  expect(sent.slice(2)).toEqual([['0', '1000']]);
  const { updated, not_imported } = reportImport.mock.lastCall![0] as Record<string, unknown[]>;
  expect([updated!.length, not_imported]).toEqual([1002, []]);
});

it('counts rows as not stored if resending them fails', async () => {
  let slices = 0;
  await beginImport(1002, (_count, [bib]) => {
    slices += 1;
    if (slices > 2) return '{"description":"ERROR"}';
    const refused = { bib, chip: 'E1', reason: 'TAKEN_CHIP' };
    return JSON.stringify({ imported_new: [], updated: [], duplicated: [], not_imported: [refused] });
  });
  await screen.findByText(/stopped after 1000 of 1002 rows/);
});
