/*
 * Checks which of two race states wins, which states are rejected, and when the buffer shows them.
 */
import { expect, it, vi } from 'vitest';
import { LiveStateBuffer } from './LiveStateBuffer';
import { pickNewerRaceSnapshot, usableRaceDashboardState } from './raceDashboardModel';

// Versions may be numbers or text, and they outrank times: version 7 beats "6" although the latter
// has a time. Times decide only if the versions are equal or one is unknown.
it.each([
  [
    'the state with the higher version',
    { read_model_version: 7 },
    { read_model_version: '6', updated_at_ms: 9 },
    'first',
  ],
  [
    'the later state if both versions are equal',
    { version: 7, updated_at_ms: 1 },
    { version: 7, updatedAtMs: 2 },
    'second',
  ],
  [
    'the current state if both versions and times are equal',
    { version: 7, updated_at_ms: 1 },
    { version: 7, updated_at_ms: 1 },
    'first',
  ],
  [
    'the later state if one version is unknown',
    { updated_at_ms: 1 },
    { version: 7, updated_at_ms: 2 },
    'second',
  ],
  ['the new state if there is no current state', null, { version: 1 }, 'second'],
])('chooses the newer of two race states: %s', (_rule, first, second, newer) => {
  // `toBe` compares identity, so the chosen state must be returned itself and not as a copy.
  expect(pickNewerRaceSnapshot(first, second)).toBe(newer === 'first' ? first : second);
});

it('ignores race states that are incomplete or invalid', () => {
  const states = ['{"version":1}', { dirty: true }, '{"baseline_ready":false}', 'no JSON', null];
  expect(states.map(usableRaceDashboardState)).toEqual([{ version: 1 }, null, null, null, null]);
});

it('shows the first live state immediately, then the newest state at most twice a second', () => {
  vi.useFakeTimers();
  const shown: unknown[] = [];
  const buffer = new LiveStateBuffer((state) => shown.push(state?.read_model_version ?? null));
  // Version 1 appears at once, 3 waits for the timer, and 2 is dropped because 3 is newer.
  for (const read_model_version of [1, 3, 2]) buffer.add({ read_model_version });
  expect(shown).toEqual([1]);
  vi.advanceTimersByTime(500);
  expect(shown).toEqual([1, 3]);

  buffer.add({ read_model_version: 4 });
  // Version 4 is still waiting here and must never appear. Afterwards version 1 is accepted,
  // because the buffer has forgotten version 3.
  buffer.clear();
  vi.advanceTimersByTime(1000);
  buffer.add({ read_model_version: 1 });
  expect(shown).toEqual([1, 3, null, 1]);
  vi.useRealTimers();
});
