import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { answerStopRequests } from './stopRequests';

const log = { info: () => undefined, error: () => undefined };

function ask(
  backend: { isTimingActive?: boolean; close?: () => Promise<void> },
  message: object | null,
  connected = true,
) {
  const events = new EventEmitter();
  const steps: unknown[] = [];
  const channel = {
    connected,
    on: events.on.bind(events),
    send: (sent: object, done: (error: null) => void) => {
      steps.push(sent);
      done(null);
      return true;
    },
    exit: (code: number) => steps.push(code),
  };
  const close = async () => {
    await backend.close?.();
    steps.push('closed');
  };
  answerStopRequests(channel, { isTimingActive: () => backend.isTimingActive ?? false, close }, log);
  if (message) events.emit('message', message);
  else if (connected) events.emit('disconnect');
  return vi.waitUntil(
    () => steps.length > 0 && new Promise((resolve) => setTimeout(() => resolve(steps), 5)),
  );
}

const request = { type: 'tvk-stop-for-account-profile', requestId: 'R1' };
const answer = { type: 'tvk-account-profile-stopped', requestId: 'R1' };

test('writes everything, answers and ends', async () => {
  expect(await ask({}, request)).toEqual(['closed', answer, 0]);
});

test('refuses and runs on while timing is active or the storage is busy', async () => {
  expect(await ask({ isTimingActive: true }, request)).toEqual([
    { ...answer, error: 'ACCOUNT_PROFILE_TIMING_ACTIVE' },
  ]);
  expect(await ask({ close: () => Promise.reject(new Error('busy')) }, request)).toEqual([
    { ...answer, error: 'ACCOUNT_PROFILE_STORAGE_BUSY' },
  ]);
});

test('ends with the application that started it, also when that ended before', async () => {
  expect(await ask({}, null)).toEqual(['closed', 0]);
  expect(await ask({}, null, false)).toEqual(['closed', 0]);
});
