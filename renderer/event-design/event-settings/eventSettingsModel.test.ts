/*
 * Pins down the rules behind the settings screen with plain function calls: building and checking
 * the form, wording the start date and reading the answer to a style change. It also covers the
 * archive file name and the conditions for the danger zone actions.
 */
import { expect, it } from 'vitest';
import { buildEventArchiveFileName, unavailableReason } from '../danger-zone/dangerZoneModel';
import {
  editedSettingsForm,
  formatRelativeStartDate,
  readStyleResult,
  settingsErrors,
  settingsFormOf,
} from './eventSettingsModel';

it('lists errors in the same order as the fields of the form', () => {
  // This moment is already 2 May in UTC, but the form must show the day as written, 01.05.2026.
  const form = settingsFormOf({ name: 'City Run', start_date: '2026-05-01T23:30:00-05:00' });
  expect(form).toMatchObject({ start_date: '01.05.2026', timekeeping: 'SECONDS' });
  expect(settingsErrors(form)).toEqual({});
  // The bad fields are passed in reverse, so the result proves that the order comes from
  // settingsErrors and not from the input.
  expect(
    Object.values(settingsErrors({ ...form, season_date: '31.02.2025', start_date: '01.05', name: ' ' })),
  ).toEqual(['Event name is required', 'Invalid date format. Use dd.mm.yyyy', 'Invalid date']);

  // 'M' and 'm' count as the same word, and the clash is reported on the female field alone.
  const genders = { value_for_male: 'M, H', value_for_female: 'F,m' };
  expect(Object.keys(settingsErrors({ ...form, ...genders }))).toEqual(['value_for_female']);
});

// The third and fourth rows are both 45 days away, or 1.5 months. Math.round rounds halves
// upwards, so 1.5 becomes 2 but -1.5 becomes -1.
it.each([
  ['01.05.2026', 'today'],
  ['22.05.2026', 'in 3 weeks'],
  ['15.06.2026', 'in 2 months'],
  ['17.03.2026', '1 month ago'],
  ['01.05', '—'],
])('shows the start date %s as "%s"', (typed, text) => {
  // Months count from 0, so 4 is May; the time of 18:00 checks that the hour does not shift the
  // day count.
  expect(formatRelativeStartDate(typed, new Date(2026, 4, 1, 18), 'en')).toBe(text);
});

it('returns how many participants were changed by a data style', () => {
  expect(readStyleResult('{"meta":{"updated":3,"participants_scanned":10}}')).toEqual({
    updated: 3,
    unchanged: 7,
  });
  expect(readStyleResult('SUCCESS')).toBeNull();
  // Text that is not JSON becomes the error message itself.
  expect(() => readStyleResult('EventNotFound')).toThrow('EventNotFound');
  expect(() => readStyleResult('{"description":"ERROR"}')).toThrow('Failed to apply');
});

it.each([
  ['São Paulo 10K (exported)', 's-o-paulo-10k-exported-E.tar.gz'],
  ['../!?', 'event-E.tar.gz'],
])('converts the event name "%s" to the file name %s', (name, file) =>
  expect(buildEventArchiveFileName(name, 'E')).toBe(file),
);

it.each([
  [true, 'OWNER', false, ['reset', 'export']],
  [true, 'OWNER', true, ['export']],
  [false, 'ADMIN', true, ['delete', 'reset', 'clone']],
  [false, 'TIMER', false, ['reset', 'clone']],
])(
  'offers only the allowed actions: desktop app %s, user %s, published %s, offered %j',
  (isDesktopApp, userType, isPublished, offered) => {
    const actions = ['delete', 'reset', 'clone', 'export'] as const;
    expect(
      actions.filter((action) => !unavailableReason(action, { isDesktopApp, userType, isPublished })),
    ).toEqual(offered);
  },
);

it('ignores a typed name once the event is published', () => {
  const edits = { name: 'Typo', start_date: '', location: 'Lima' };
  const form = editedSettingsForm({ name: 'City Run', start_date: '2026-05-01' }, edits, true);
  expect(form).toMatchObject({ name: 'City Run', start_date: '01.05.2026', location: 'Lima' });
});
