import { act, screen } from '@testing-library/react';
import i18next from 'i18next';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { errorText, showErrorToast, showInfoToast, showLastingNotice, showSuccessToast } from './toasts';

beforeEach(() => void renderInPage(null));
afterEach(() => void vi.useRealTimers());

const shown = () => screen.queryAllByRole('alert').map((toast) => toast.textContent);

it.each<[unknown, string | undefined, string]>([
  ['a plain text', undefined, 'a plain text'],
  [{ errors: [{ message: 'first' }, { message: 'second' }], message: 'all' }, undefined, 'first'],
  [{ errors: [], message: 'its own' }, undefined, 'its own'],
  ['', 'Retry', 'Retry'],
  [null, undefined, 'An error occurred'],
])('the error %o reads', (error, fallback, text) => {
  act(() => showErrorToast(error, fallback));
  expect(shown()).toEqual([text]);
});

it.each([
  ['es', 'The group "Élite "A"" already exists.', 'El grupo "Élite "A"" ya existe.'],
  ['en', 'The group "W2" already exists.', 'The group "W2" already exists.'],
  ['es', 'Nobody knows "W2".', 'Nobody knows "W2".'],
])('in %s the refusal %s reads', async (language, refusal, text) => {
  await i18next.changeLanguage(language);
  expect(errorText(refusal)).toBe(text);
  await i18next.changeLanguage('en');
});

it('shows three messages at once, each for its full time, whatever notice stays beside them', () => {
  vi.useFakeTimers();
  act(() => {
    for (const name of ['Import', 'Age groups', 'Another import', 'Recording']) {
      showLastingNotice(name, { variant: 'info' });
    }
    showSuccessToast('Save', ['10K', '21K']);
    showSuccessToast('Save', ['10K', '21K']);
    for (const text of ['second', 'third', 'fifth', 'fifth']) showInfoToast(text);
    showErrorToast('fourth, since it failed');
  });
  const messagesAfter = (ms: number) => {
    // In steps, as a page draws: the toolkit starts one timer after the other.
    for (let passed = 0; passed < ms; passed += 50) act(() => void vi.advanceTimersByTime(50));
    expect(shown().slice(0, 4)).toEqual(['Import', 'Age groups', 'Another import', 'Recording']);
    return shown().slice(4);
  };

  expect(messagesAfter(0)).toEqual(['Save 10K 21K', 'second', 'third']);
  expect(messagesAfter(5000)).toEqual(['Save 10K 21K', 'second', 'third']);
  expect(messagesAfter(1000)).toEqual(['fourth, since it failed', 'fifth']);
  expect(messagesAfter(4500)).toEqual(['fourth, since it failed', 'fifth']);
  expect(messagesAfter(1000)).toEqual([]);
});
