import { act, screen } from '@testing-library/react';
import i18next from 'i18next';
import { beforeEach, expect, it } from 'vitest';
import { renderInPage } from '../../testing/renderInPage';
import { errorText, showErrorToast, showSuccessToast } from './toasts';

beforeEach(() => void renderInPage(null));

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

it('shows at most three at once, each text once', () => {
  act(() => {
    showSuccessToast('Save', ['10K', '21K']);
    showSuccessToast('Save', ['10K', '21K']);
    for (const text of ['second', 'third', 'fourth']) showErrorToast(text);
  });
  expect(shown().sort()).toEqual(['Save 10K 21K', 'second', 'third']);
});
