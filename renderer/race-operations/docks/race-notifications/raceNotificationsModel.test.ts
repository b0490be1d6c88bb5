/*
 * Checks the pure functions behind the dock, without rendering anything. Tables cover the texts,
 * colours and placeholders, and single tests cover the summary, the judges' colours and the limits
 * of a detached dock.
 */
import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import type { PexlaAction } from '../../../domain/generated/records';
import { darkTheme } from '../../../ui/theme/darkTheme';
import { pexlaActionChip, pexlaActionColor, pexlaActionDetail, pexlaActionTitle } from './pexlaActions';
import {
  clampDetachedDockPosition,
  latestAlertOf,
  placeholderText,
  senderColor,
  summaryText,
  type RaceActions,
} from './raceNotificationsModel';

/**
 * Returns the key itself, so the expected texts are the untranslated keys.
 */
const t = ((key: string) => key) as TFunction;
const { palette } = darkTheme;
const chat: PexlaAction = { action_type: 'TEAM_CHAT', chat_message: ' Hello ' };
/**
 * A finished read that found nothing. The placeholder cases override single fields of it.
 */
const READ: RaceActions = {
  actions: [],
  total: 0,
  loading: false,
  failed: false,
  loadingDevices: false,
  noPexlaDevice: false,
};

// The columns are the action, its title, its detail, its colour and its chip as label and colour,
// or null for no chip.
it.each<[PexlaAction, string, string, string, [string, string] | null]>([
  [chat, 'Race control', 'Hello', palette.secondary.main, ['Judge', palette.info.main]],
  [
    { ...chat, judge_name: 'Ana', chat_sender_role: ' race_control ' },
    'Ana',
    'Hello',
    palette.secondary.main,
    ['Race control', palette.secondary.main],
  ],
  [
    { action_type: 'RACE_NOTIFICATION', reason: 'unread', error: 'lost' },
    'Race notification',
    'lost',
    palette.primary.main,
    null,
  ],
  [
    { action_type: 'STATUS_CHANGE', bib: '12', participant_name: 'X', status: 'dnf' },
    '#12 · X',
    '',
    palette.info.main,
    ['dnf', palette.participantStatusColors.DNF!],
  ],
  [
    { action_type: 'PENALTY_BONUS', bib: '12', seconds: 30 },
    '#12',
    '',
    palette.warning.main,
    ['+30s', palette.error.main],
  ],
  [
    { action_type: 'PENALTY_BONUS', seconds: -1.5 },
    '—',
    '',
    palette.warning.main,
    ['-1.5s', palette.success.main],
  ],
  [
    { action_type: 'OTHER', notification_category: ' medical ', reason: 'fell' },
    '—',
    'fell',
    palette.error.main,
    null,
  ],
])('returns the title, detail, colour and chip of the action %j', (action, title, detail, color, chip) => {
  expect([
    pexlaActionTitle(action, t),
    pexlaActionDetail(action),
    pexlaActionColor(action, darkTheme),
  ]).toEqual([title, detail, color]);
  expect(pexlaActionChip(action, darkTheme, t)).toEqual(chip && { label: chip[0], color: chip[1] });
});

it("summarizes the newest action, ignoring race control's own chat messages", () => {
  // The direction alone marks a message as race control's own; no sender role is set here.
  const own = { ...chat, chat_direction: 'CONTROL_TO_APP' };
  // The white space shrinks to one space, which leaves 100 characters, above the limit of 88. The
  // cut keeps 87, "a " and 85 times "b", and the ellipsis is the 88th.
  const long = { ...chat, chat_message: `a \n ${'b'.repeat(98)}` };
  expect(summaryText(latestAlertOf([own]), READ, t)).toBe('No alerts yet');
  expect(summaryText(latestAlertOf([own, long, chat]), READ, t)).toBe(`a ${'b'.repeat(85)}…`);
});

// The last two columns are the expected texts for the alerts and the chat, where null means that
// the list is shown. In the last case the lower-case type still counts as an alert, while the
// missing device hides the chat although it has a message.
it.each<[Partial<RaceActions>, RegExp | null, RegExp | null]>([
  [{}, /No alerts yet/, /No team chat/],
  [{ failed: true, loading: true }, /Unable/, /Unable/],
  [{ actions: [chat] }, /current filters/, null],
  [{ actions: [chat, { action_type: 'race_notification' }], noPexlaDevice: true }, null, /Bind a Pexla/],
])('explains why the alerts or the chat are empty: %j', (read, ofAlerts, ofChat) => {
  const texts = (['RACE_ALERTS', 'TEAM_CHAT'] as const).map((view) =>
    placeholderText({ ...READ, ...read }, view),
  );
  expect(texts).toEqual([ofAlerts, ofChat].map((text) => text && (expect.stringMatching(text) as string)));
});

it('gives a judge the same colour even if letter case or spaces in the name differ', () => {
  // Both spellings become "ana", whose hash is 96724. Modulo the ten colours this is index 4,
  // "#FF7043".
  expect([' ANA ', 'ana', ''].map(senderColor)).toEqual(['#FF7043', '#FF7043', '#1E88E5']);
});

it('keeps a detached dock inside the window', () => {
  const dock = { width: 420, height: 390 };
  // The right limit is 1000 - 120 - 420 - 16 = 444, and the top limit is 390 + 30 + 16 - 800 =
  // -364.
  expect(clampDetachedDockPosition({ x: 5000, y: -5000 }, dock, { width: 1000, height: 800 })).toEqual({
    x: 444,
    y: -364,
  });
  // The dock is larger than this window, so the left and bottom limits win: 16 - 120 = -104 and 30
  // - 16 = 14, which leaves a margin of 16 at both edges.
  expect(clampDetachedDockPosition({ x: 0, y: 0 }, dock, { width: 300, height: 300 })).toEqual({
    x: -104,
    y: 14,
  });
});
