/*
 * Mounts the cloud page against a fake backend and checks what it shows while it is locked,
 * unlocked, cut off or behind. The `cloud` object is the state of that backend and is read anew by
 * each request, so a test changes a field and advances the clock by 5000 ms to let the next poll
 * deliver it. Tests that skip the lock form call `remember` before `open`, so that the code is
 * already stored when the page looks for it.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { CloudScreenPage } from './CloudScreenPage';

/**
 * Must equal the key that the page builds from the event token E and the screen token S, which
 * `open` passes.
 */
const KEY = 'screenUnlock:E:S';

let cloud: { code: string; view: object; isUnreachable: boolean; isLate?: boolean; screens: object[] };

beforeEach(() => {
  localStorage.clear();
  // The fake clock also moves along with real time, so the `findBy` queries can time their retries
  // without an explicit advance.
  vi.useFakeTimers({ shouldAdvanceTime: true });
});
afterEach(() => void vi.useRealTimers());

function open(record: object, view: object, changes: Partial<typeof cloud> = {}) {
  const listed = { screen_token: 'S', ...record };
  // `changes` is spread last, so a test can replace the default code, the list or the
  // reachability.
  cloud = { code: '1234', view, isUnreachable: false, screens: [listed], ...changes };
  const backend = new FakeBackend({
    getEventScreens: () => {
      if (cloud.isUnreachable) throw new Error('Failed to fetch');
      return cloud.screens;
    },
    getScreensSnapshot: ({ access_code }: { access_code?: string | null }) => {
      if (cloud.isUnreachable) throw new Error('Failed to fetch');
      // The page takes this text as a refusal of the code. The text "Failed to fetch" counts as a
      // failure, after which the code is kept.
      if (access_code !== cloud.code) throw new Error('ScreenAccessDenied');
      const screens = [{ ...listed, view_key: 'v' }];
      // This payload has no compressed envelope, so the decoder returns it as parsed. The view key
      // `v` of the screen leads to the current view.
      const payload = { event: { event_token: 'E' }, screens, views: { v: cloud.view } };
      const updated_at = '2026-05-01T10:00:00.000Z';
      return { event_token: 'E', updated_at, is_late: cloud.isLate, payload: JSON.stringify(payload) };
    },
  });
  renderInPage(<CloudScreenPage eventToken="E" screenToken="S" />, { backend });
}

const advance = (millis: number) => act(() => vi.advanceTimersByTimeAsync(millis));
const remember = (accessCode: string) =>
  localStorage.setItem(KEY, JSON.stringify({ accessCode, expiresAt: Date.now() + 60_000 }));
const arrivalOf = (name: string) => ({ races: [{ arrivals: [{ id: name, name }] }] });

function submit(field: HTMLInputElement, value: string): void {
  fireEvent.change(field, { target: { value } });
  fireEvent.submit(field.form!);
}

test('shows new snapshots until the access code changes', async () => {
  open({ screen_type: 'of-a-later-version' }, arrivalOf('Ana'));
  await screen.findByText('Unlock screen');
  submit(screen.getByLabelText('Access code'), '9999');
  await screen.findByText('Invalid access code');
  submit(screen.getByLabelText('Access code'), '1234');
  await screen.findByText('Ana');
  expect(localStorage.getItem(KEY)).toContain('1234');

  cloud.view = arrivalOf('Bo');
  await advance(5000);
  await screen.findByText('Bo');

  cloud.code = '4321';
  await advance(5000);
  await screen.findByText('Invalid access code');
  // A refusal has to clear the data and the stored code together. A code left in storage would be
  // sent again on the next visit.
  expect([screen.queryByText('Bo'), localStorage.getItem(KEY)]).toEqual([null, null]);
});

test('keeps a stored access code after a network failure', async () => {
  remember('1234');
  const stored = localStorage.getItem(KEY);
  open({ screen_type: 'race-progress' }, {}, { isUnreachable: true });
  await screen.findAllByText('Unable to load the screen. Retry the connection.');
  cloud.isUnreachable = false;
  // One step of 5000 ms is enough: it repeats the failed list request, and the stored code is sent
  // as soon as the list contains the screen.
  await advance(5000);
  await screen.findByText('Race progress screens are not enabled.');
  // Compares the whole string, including the expiry time. Only a typed code is written to storage,
  // so accepting a stored one must not extend it.
  expect(localStorage.getItem(KEY)).toBe(stored);
});

test('keeps the search result of a kiosk on screen when a new snapshot arrives', async () => {
  remember('1234');
  const entries = [{ id: 'P', bib: '7', name: 'Ana' }];
  open({ screen_type: 'race-check', cloud_enabled: true }, { entries });
  const field = await screen.findByRole<HTMLInputElement>('textbox');
  submit(field, '7');
  await screen.findAllByText(/Ana/);
  cloud.view = { entries: [...entries, { id: 'Q', bib: '8', name: 'Bo' }] };
  await advance(5000);
  // The same DOM node proves that the kiosk was updated in place. A remount would create a new
  // field and lose the search.
  expect(screen.getByRole('textbox')).toBe(field);
  screen.getAllByText(/Ana/);
});

test('shows a notice while the race laptop is not sending data', async () => {
  remember('1234');
  open({ screen_type: 'of-a-later-version' }, arrivalOf('Ana'), { isLate: true });
  await screen.findByText('Ana');
  await screen.findByText(/Reconnecting… Last update/);
  cloud.isLate = false;
  await advance(5000);
  expect(screen.queryByText(/Reconnecting/)).toBeNull();
});

test('shows no lock form for a kiosk without cloud access', async () => {
  open({ screen_type: 'bib-check' }, {});
  await screen.findByText('Cloud access is disabled for this kiosk.');
  expect(screen.queryByLabelText('Access code')).toBeNull();
});

test('requests the list of screens three times before it reports "Screen not found"', async () => {
  open({}, {}, { screens: [] });
  // The first 100 ms let the first empty answer arrive. The next 800 ms pass the delay of 750 ms
  // but not the following one of 1750 ms, so the page is still searching. The last 1800 ms lead to
  // the third answer.
  await advance(100);
  await advance(800);
  expect(screen.queryByText('Screen not found')).toBeNull();
  await advance(1800);
  await screen.findByText('Screen not found');
  expect(screen.getByRole<HTMLButtonElement>('button', { name: 'Unlock screen' }).disabled).toBe(true);
});
