/*
 * Checks the toast functions through the alerts that appear in a rendered page, and the
 * translation of backend messages through the returned text. Each test starts with a freshly
 * rendered page. The timing tests replace the clock with fake timers and read the alerts' texts in
 * page order as time advances, so they cover the queue, the durations and the library's
 * transitions together.
 */
import { act, screen } from '@testing-library/react';
import i18next from 'i18next';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { errorText, showErrorToast, showInfoToast, showLastingNotice, showSuccessToast } from './toasts';

// Vitest would call a function returned from this hook as a cleanup, so `void` discards the
// result.
beforeEach(() => void renderInPage(null));
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const shown = () => screen.queryAllByRole('alert').map((toast) => toast.textContent);

it.each<[unknown, string | undefined, string]>([
  ['a plain text', undefined, 'a plain text'],
  [{ errors: [{ message: 'first' }, { message: 'second' }], message: 'all' }, undefined, 'first'],
  [{ errors: [], message: 'its own' }, undefined, 'its own'],
  ['', 'Retry', 'Retry'],
  [null, undefined, 'An error occurred'],
])('shows a fallback message if an error has no message: %o', (error, fallback, text) => {
  act(() => showErrorToast(error, fallback));
  expect(shown()).toEqual([text]);
});

// In the first row the name itself contains quotes, so it must reach from the first quote to the
// last. The third row has no translation and stays as it is. In the last row, only the duration
// outside the quotes may be treated as a duration.
it.each([
  ['es', 'The group "Élite "A"" already exists.', 'El grupo "Élite "A"" ya existe.'],
  ['en', 'The group "W2" already exists.', 'The group "W2" already exists.'],
  ['es', 'Nobody knows "W2".', 'Nobody knows "W2".'],
  [
    'es',
    'The clock of "Mat 10:00:00" was 00:03:00 behind this computer\'s until it was set.',
    'El reloj de "Mat 10:00:00" estaba atrasado 00:03:00 respecto al de este ordenador hasta que se ajustó.',
  ],
])(
  'keeps names unchanged when it translates a message from the backend: "%s", %s',
  async (language, refusal, text) => {
    await i18next.changeLanguage(language);
    expect(errorText(refusal)).toBe(text);
    // The language belongs to the shared i18next instance, so it is set back for the tests that
    // follow.
    await i18next.changeLanguage('en');
  },
);

/**
 * Advances in steps of 50 ms, each in its own `act`, so that React can render and start the next
 * timer before time moves on. With 0 it only reads the current toasts.
 */
function shownAfter(ms: number) {
  // The library starts one timer after another.
  for (let passed = 0; passed < ms; passed += 50) act(() => void vi.advanceTimersByTime(50));
  return shown();
}

// The second "Save 10K 21K" and the second "fourth" are dropped as duplicates. The first three
// messages are still there after 5000 ms and gone by 6000 ms, when "fourth" has taken a free
// place.
it('shows at most three messages at a time, not counting lasting notices', () => {
  vi.useFakeTimers();
  const notices = ['Import', 'Age groups', 'Another import', 'Recording'];
  act(() => {
    for (const name of notices) showLastingNotice(name, { variant: 'info' });
    showSuccessToast('Save', ['10K', '21K']);
    showSuccessToast('Save', ['10K', '21K']);
    for (const text of ['second', 'third', 'fourth', 'fourth']) showInfoToast(text);
  });
  expect(shownAfter(0)).toEqual([...notices, 'Save 10K 21K', 'second', 'third']);
  expect(shownAfter(5000)).toEqual([...notices, 'Save 10K 21K', 'second', 'third']);
  expect(shownAfter(1000)).toEqual([...notices, 'fourth']);
  expect(shownAfter(4500)).toEqual([...notices, 'fourth']);
  expect(shownAfter(1000)).toEqual(notices);
});

it('closes the oldest message that is not an error to make room for an error', () => {
  vi.useFakeTimers();
  // Makes the library generate the same key for simultaneous toasts.
  vi.spyOn(Math, 'random').mockReturnValue(0);
  const fail = (...texts: string[]) => act(() => texts.forEach((text) => showErrorToast(text)));
  act(() => ['first', 'second', 'third', 'fourth'].forEach((text) => showInfoToast(text)));
  fail('refused');
  expect(shownAfter(1000)).toEqual(['second', 'third', 'refused']);
  // "refused again" closes "second" and "lost" closes "third". For "full" only the error "refused"
  // is left to close, so it waits, and still comes before "fourth", which has waited longer.
  fail('refused again', 'lost', 'full');
  expect(shownAfter(1000)).toEqual(['refused', 'refused again', 'lost']);
  expect(shownAfter(3000)).toEqual(['refused', 'refused again', 'lost']);
  expect(shownAfter(1500)).toEqual(['refused again', 'lost', 'full']);
  expect(shownAfter(1500)).toEqual(['full', 'fourth']);
});
