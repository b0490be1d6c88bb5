/*
 * Checks what `handleStopRequests` does, and in which order, when the application asks it to stop
 * or disappears. An event emitter plays the channel to the application, and closing, replying and
 * exiting are all recorded in one list, so comparing the list also compares their order.
 */
import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { handleStopRequests } from './stopRequests';

const log = { info: () => undefined, error: () => undefined };

function run(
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
      // The handler waits for this confirmation and would otherwise never reach the exit.
      done(null);
      return true;
    },
    exit: (code: number) => steps.push(code),
  };
  const close = async () => {
    await backend.close?.();
    steps.push('closed');
  };
  handleStopRequests(channel, { isTimingActive: () => backend.isTimingActive ?? false, close }, log);
  if (message) events.emit('message', message);
  else if (connected) events.emit('disconnect');
  // The 5 ms after the first step leave time for steps that must not follow, such as an exit after
  // a refusal.
  return vi.waitUntil(
    () => steps.length > 0 && new Promise((resolve) => setTimeout(() => resolve(steps), 5)),
  );
}

const request = { type: 'tvk-stop-for-account-profile', requestId: 'R1' };
const response = { type: 'tvk-account-profile-stopped', requestId: 'R1' };

test('saves all data before the process exits', async () => {
  expect(await run({}, request)).toEqual(['closed', response, 0]);
});

test('refuses to stop while a race is being timed', async () => {
  expect(await run({ isTimingActive: true }, request)).toEqual([
    { ...response, error: 'ACCOUNT_PROFILE_TIMING_ACTIVE' },
  ]);
  expect(await run({ close: () => Promise.reject(new Error('busy')) }, request)).toEqual([
    { ...response, error: 'ACCOUNT_PROFILE_STORAGE_BUSY' },
  ]);
});

test('exits when the application that started it has exited', async () => {
  expect(await run({}, null)).toEqual(['closed', 0]);
  // No event is emitted here, so the handler has to notice by itself that the channel is already
  // closed.
  expect(await run({}, null, false)).toEqual(['closed', 0]);
});
