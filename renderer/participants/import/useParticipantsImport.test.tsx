import { act, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { useParticipantsImport } from './useParticipantsImport';

vi.mock('../../data/live/notifications/NotificationProvider', () => ({
  useNotification: () => ({ setImportParticipantsNotificationPayload: vi.fn() }),
}));

const DONE = JSON.stringify({ imported_new: [], updated: [], duplicated: [], not_imported: [] });

async function beginImport(rows: number, answer: (count: number) => unknown) {
  const onClose = vi.fn();
  const backend = new FakeBackend({
    newParticipantsFromList: ({ participants }) => answer((participants as unknown[]).length),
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

it('says how much was stored when a slice fails, and stays open', async () => {
  const { onClose } = await beginImport(5001, (count) => (count === 5000 ? DONE : '{"description":"ERROR"}'));
  await screen.findByText(/broke off after 5000 of 5001 rows/);
  expect(onClose).not.toHaveBeenCalled();
});

it('closes at the end of its import, but not a wizard that was opened since', async () => {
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
