import { act } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { FakeBackend } from '../../../testing/fakeBackend';
import { renderHookInPage } from '../../../testing/renderInPage';
import { useSyncActivity } from './useSyncActivity';

vi.mock('../../runMode', () => ({ isDesktopApp: false }));

it('follows the upload status of the open event', async () => {
  const backend = new FakeBackend({
    getSyncActivity: ({ event_token }) => ({ event_token, status: 'UPLOADING', upload_pending: 12 }),
  });
  const { result, rerender } = renderHookInPage(useSyncActivity, { backend, initialProps: '' });
  expect([result.current, backend.requests]).toEqual([null, []]);

  rerender('E');
  await vi.waitFor(() => expect(result.current).toMatchObject({ event_token: 'E', upload_pending: 12 }));
  const syncActivityUpdated = {
    __typename: 'SyncActivity',
    event_token: 'E',
    status: 'IDLE',
    upload_pending: 0,
    upload_peak: 12,
    updated_at: '2026-05-01T10:00:00.000Z',
  };
  act(() => backend.send('SyncActivityUpdated', { syncActivityUpdated }));
  await vi.waitFor(() => expect(result.current).toEqual(syncActivityUpdated));
});
