/*
 * Runs the local screen page against a fake backend, with a fake clock that the tests push forward
 * to trigger polling. The tests cover unlocking, retries while the backend starts, unchanged
 * answers, deleted races and lost connections. Local storage and the timers are reset around each
 * test, because unlocks outlive a rendered page.
 */
import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { LocalScreenPage } from './LocalScreenPage';

/**
 * Must equal what `screenUnlockKey('E', 'scr-1')` builds, because the tests read and write the
 * record directly.
 */
const KEY = 'screenUnlock:E:scr-1';
const RECORD = { screen_token: 'scr-1', screen_type: 'last-arrivals', access_code: '1234' };
/**
 * The version equals the name, so a view with another name also counts as a new version.
 */
const viewWith = (name: string) =>
  JSON.stringify({ version: name, view: { races: [{ race_token: 'R', arrivals: [{ id: name, name }] }] } });

beforeEach(() => {
  localStorage.clear();
  // The fake clock also moves along with real time. Without this, the waiting `findBy` queries
  // could stall on frozen timers.
  vi.useFakeTimers({ shouldAdvanceTime: true });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Entries in `answers` replace the default answers of the same name.
 */
function open(answers: ConstructorParameters<typeof FakeBackend>[0] = {}) {
  const backend = new FakeBackend({
    getEventScreens: () => [RECORD],
    getScreenView: () => viewWith('Ana'),
    ...answers,
  });
  return { backend, ...renderInPage(<LocalScreenPage eventToken="E" screenToken="scr-1" />, { backend }) };
}

const advance = (millis: number) => act(() => vi.advanceTimersByTimeAsync(millis));
const isLocked = () => screen.queryByText('SCREEN LOCKED') !== null;
const remember = (accessCode: string, forMs: number) =>
  localStorage.setItem(KEY, JSON.stringify({ accessCode, expiresAt: Date.now() + forMs }));
const fail = () => Promise.reject(new Error('fail'));

function enter(code: string): void {
  const field = screen.getByLabelText<HTMLInputElement>('Access code');
  fireEvent.change(field, { target: { value: code } });
  fireEvent.submit(field.form!);
}

test('unlocks only with the correct access code', async () => {
  const { unmount } = open();
  await screen.findByText('Ana');
  enter('9999');
  screen.getByText('Invalid access code');
  enter('1234');
  expect(isLocked()).toBe(false);

  // Mounting the page again stands for a reload: the stored unlock must open the screen without a
  // code.
  unmount();
  open();
  await screen.findByText('Ana');
  expect(isLocked()).toBe(false);
});

test.each([
  ['expired', '1234', 0],
  ['for another code', '4321', 60_000],
])('requires the access code again if the stored unlock is %s', async (_case, code, forMs) => {
  // With 0 ms the record expires at the current moment, and because a valid expiry must lie
  // strictly in the future, it is already too old.
  remember(code, forMs);
  open();
  await screen.findByText('Ana');
  expect([isLocked(), localStorage.getItem(KEY)]).toEqual([true, null]);
});

test.each([
  ['no code is stored', () => {}, true],
  ['local storage is blocked', () => vi.stubGlobal('localStorage', null), true],
  ['the correct code is stored', () => remember('1234', 60_000), false],
])(
  'ignores a wrong code that is entered before the list of screens is loaded: %s',
  async (_case, prepare, staysLocked) => {
    prepare();
    let answer = (_screens: object[]) => {};
    // The list stays pending until `answer` is called, so both codes below are entered while the
    // correct one is still unknown.
    const list = new Promise((resolve) => (answer = resolve));
    open({ getEventScreens: () => list });
    enter('000');
    screen.getByText('Password required');
    enter('0000');
    answer([RECORD]);
    await screen.findByText('Ana');
    // The early wrong code must neither unlock the screen nor cancel a valid stored unlock.
    expect(isLocked()).toBe(staysLocked);
  },
);

test('finds its screen even if the page opens before the backend is ready', async () => {
  // The first two requests fail and the third succeeds. Each step of 5.1 seconds below leaves time
  // for one retry.
  const getEventScreens = vi
    .fn()
    .mockImplementationOnce(fail)
    .mockImplementationOnce(fail)
    .mockReturnValue([RECORD]);
  open({ getEventScreens });
  await screen.findByText('Screen not found');
  await advance(5100);
  await advance(5100);
  await screen.findByText('Ana');
  // The count must still be 3 after another 20 seconds, so the list is no longer requested once it
  // has loaded.
  await advance(20_000);
  expect(getEventScreens).toHaveBeenCalledTimes(3);
});

test('keeps showing its data while the backend reports no changes', async () => {
  // The first request does not know the version `Ana` yet and gets the full view. Later requests
  // send it and get only the short answer.
  const getScreenView = vi.fn(({ known_version }: Record<string, unknown>) =>
    known_version === 'Ana' ? '{"unchanged":true}' : viewWith('Ana'),
  );
  open({ getScreenView });
  await screen.findByText('Ana');
  // The outage test below waits equally long before it expects the notice, so its absence here
  // shows that unchanged answers count as contact.
  await advance(21_000);
  expect(getScreenView).toHaveLastReturnedWith('{"unchanged":true}');
  screen.getByText('Ana');
  expect(screen.queryByText(/Reconnecting/)).toBeNull();
});

test('stops showing a race after it is deleted', async () => {
  // The version is the joined tokens, so it changes from `R,S` to `S` when the race disappears.
  const answerFor = (...race_tokens: string[]) => {
    const races = race_tokens.map((race_token) => ({
      race_token,
      label: `Race ${race_token}`,
      arrivals: [],
    }));
    return JSON.stringify({
      version: race_tokens.join(),
      screen: { ...RECORD, race_tokens },
      view: { races },
    });
  };
  const getScreenView = vi.fn(() => answerFor('R', 'S'));
  // The list keeps naming both races throughout; only the settings sent with the view drop `R`.
  open({ getEventScreens: () => [{ ...RECORD, race_tokens: ['R', 'S'] }], getScreenView });
  await screen.findByText('Race R');
  getScreenView.mockReturnValue(answerFor('S'));
  await advance(5100);
  await screen.findByText('Race S');
  await advance(30_000);
  screen.getByText('Race S');
});

test('warns that its data is outdated while the backend is unreachable', async () => {
  const getScreenView = vi.fn<() => unknown>(() => viewWith('Ana'));
  open({ getScreenView });
  await screen.findByText('Ana');
  getScreenView.mockImplementation(fail);
  await advance(21_000);
  screen.getByText('Ana');
  screen.getByText(/Reconnecting/);

  // The name contains markup to check that it is shown as literal text. The fresh answer must also
  // remove the notice.
  getScreenView.mockReturnValue(viewWith('<b>Bo</b>'));
  await advance(5000);
  await screen.findByText('<b>Bo</b>');
  expect(screen.queryByText(/Reconnecting/)).toBeNull();

  // An unreadable answer removes the data from the page, unlike a failed request, which leaves the
  // old data visible.
  getScreenView.mockReturnValue('{ broken');
  await advance(5000);
  await screen.findByText('Screen not found');
});
