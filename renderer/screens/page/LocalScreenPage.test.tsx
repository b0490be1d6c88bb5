import { act, fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { LocalScreenPage } from './LocalScreenPage';

const KEY = 'screenUnlock:E:scr-1';
const RECORD = { screen_token: 'scr-1', screen_type: 'last-arrivals', access_code: '1234' };
const viewWith = (name: string) =>
  JSON.stringify({ version: name, view: { races: [{ race_token: 'R', arrivals: [{ id: name, name }] }] } });

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers({ shouldAdvanceTime: true });
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function open(answers: ConstructorParameters<typeof FakeBackend>[0] = {}) {
  const backend = new FakeBackend({
    getEventScreens: () => [RECORD],
    getScreenView: () => viewWith('Ana'),
    ...answers,
  });
  return { backend, ...renderInPage(<LocalScreenPage eventToken="E" screenToken="scr-1" />, { backend }) };
}

const pass = (millis: number) => act(() => vi.advanceTimersByTimeAsync(millis));
const isLocked = () => screen.queryByText('SCREEN LOCKED') !== null;
const remember = (accessCode: string, forMs: number) =>
  localStorage.setItem(KEY, JSON.stringify({ accessCode, expiresAt: Date.now() + forMs }));
const away = () => Promise.reject(new Error('away'));

function enter(code: string): void {
  const field = screen.getByLabelText<HTMLInputElement>('Access code');
  fireEvent.change(field, { target: { value: code } });
  fireEvent.submit(field.form!);
}

test('only its code unlocks a screen, and that lasts over a reload', async () => {
  const { unmount } = open();
  await screen.findByText('Ana');
  enter('9999');
  screen.getByText('Invalid access code');
  enter('1234');
  expect(isLocked()).toBe(false);

  unmount();
  open();
  await screen.findByText('Ana');
  expect(isLocked()).toBe(false);
});

test.each([
  ['expired', '1234', 0],
  ['of another code', '4321', 60_000],
])('an unlock that is %s is forgotten', async (_case, code, forMs) => {
  remember(code, forMs);
  open();
  await screen.findByText('Ana');
  expect([isLocked(), localStorage.getItem(KEY)]).toEqual([true, null]);
});

test.each([
  ['nothing is remembered', () => {}, true],
  ['local storage is blocked', () => vi.stubGlobal('localStorage', null), true],
  ['the right code is remembered', () => remember('1234', 60_000), false],
])('a guess before the list arrives changes nothing when %s', async (_case, prepare, staysLocked) => {
  prepare();
  let answer = (_screens: object[]) => {};
  const list = new Promise((resolve) => (answer = resolve));
  open({ getEventScreens: () => list });
  enter('000');
  screen.getByText('Password required');
  enter('0000');
  answer([RECORD]);
  await screen.findByText('Ana');
  expect(isLocked()).toBe(staysLocked);
});

test('a display that starts before the backend finds its screen, and then leaves the list alone', async () => {
  const getEventScreens = vi
    .fn()
    .mockImplementationOnce(away)
    .mockImplementationOnce(away)
    .mockReturnValue([RECORD]);
  open({ getEventScreens });
  await screen.findByText('Screen not found');
  await pass(5100);
  await pass(5100);
  await screen.findByText('Ana');
  await pass(20_000);
  expect(getEventScreens).toHaveBeenCalledTimes(3);
});

test('a display tells which view it has, and keeps it while that is unchanged', async () => {
  const getScreenView = vi.fn(({ known_version }: Record<string, unknown>) =>
    known_version === 'Ana' ? '{"unchanged":true}' : viewWith('Ana'),
  );
  open({ getScreenView });
  await screen.findByText('Ana');
  await pass(21_000);
  expect(getScreenView).toHaveLastReturnedWith('{"unchanged":true}');
  screen.getByText('Ana');
  expect(screen.queryByText(/Reconnecting/)).toBeNull();
});

test('a display follows its record: a deleted race is gone with its view', async () => {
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
  open({ getEventScreens: () => [{ ...RECORD, race_tokens: ['R', 'S'] }], getScreenView });
  await screen.findByText('Race R');
  getScreenView.mockReturnValue(answerFor('S'));
  await pass(5100);
  await screen.findByText('Race S');
  await pass(30_000);
  screen.getByText('Race S');
});

test('while the backend is away the last view stays, marked as old', async () => {
  const getScreenView = vi.fn<() => unknown>(() => viewWith('Ana'));
  open({ getScreenView });
  await screen.findByText('Ana');
  getScreenView.mockImplementation(away);
  await pass(21_000);
  screen.getByText('Ana');
  screen.getByText(/Reconnecting/);

  getScreenView.mockReturnValue(viewWith('<b>Bo</b>'));
  await pass(5000);
  await screen.findByText('<b>Bo</b>');
  expect(screen.queryByText(/Reconnecting/)).toBeNull();

  getScreenView.mockReturnValue('{ broken');
  await pass(5000);
  await screen.findByText('Screen not found');
});
