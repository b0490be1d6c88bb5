// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keepSocketOpen } from './notificationSocket';

let sockets: FakeSocket[];
let messages: unknown[];
let stop: () => void;

/**
 * Has its own CONNECTING and OPEN because keepSocketOpen compares readyState with the constants of
 * the global WebSocket, which this class replaces.
 */
class FakeSocket {
  static readonly CONNECTING = 0;
  static readonly OPEN = 1;
  readyState = FakeSocket.CONNECTING;
  readonly madeAt = Date.now();
  closedFor: string | null = null;
  onopen?: () => void;
  onclose?: () => void;
  onmessage?: (message: { data: string }) => void;

  constructor() {
    sockets.push(this);
  }
  accept() {
    this.readyState = FakeSocket.OPEN;
    this.onopen?.();
  }
  /**
   * Only records the reason. It does not call onclose, like a dead connection whose server never
   * answers.
   */
  close(_code: number, reason: string) {
    this.closedFor = reason;
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  // Must come before keepSocketOpen, which creates its first socket at once.
  vi.stubGlobal('WebSocket', FakeSocket);
  sockets = [];
  messages = [];
  stop = keepSocketOpen('ws://cloud', { onStatus: () => {}, onMessage: (message) => messages.push(message) });
});

afterEach(() => {
  stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Steps from timer to timer because the watchdog also fires during the longer waits, without
 * opening a socket.
 */
function secondsToRetry(): number {
  const lost = Date.now();
  const count = sockets.length;
  sockets.at(-1)!.onclose?.();
  while (sockets.length === count) vi.advanceTimersToNextTimer();
  return (sockets.at(-1)!.madeAt - lost) / 1000;
}

it('waits longer after each failed connection', () => {
  // The sixth delay would be 32 seconds, but the maximum is 30.
  expect(Array.from({ length: 7 }, secondsToRetry)).toEqual([1, 2, 4, 8, 16, 30, 30]);
  sockets.at(-1)!.accept();
  expect(secondsToRetry()).toBe(1);
});

it('keeps a socket that takes six seconds to open', () => {
  vi.advanceTimersByTime(6000);
  sockets[0]!.accept();
  vi.advanceTimersByTime(60_000);
  expect(sockets).toMatchObject([{ closedFor: null }]);
});

it('replaces a socket that is still connecting after 20 seconds', () => {
  // The watchdog finds the socket 20 seconds old on its fourth tick, and the retry follows one
  // second later.
  vi.advanceTimersByTime(21_000);
  expect(sockets).toMatchObject([{ closedFor: 'not_open' }, { closedFor: null }]);
});

it('replaces the socket after the computer has slept', () => {
  sockets[0]!.accept();
  // Moves the clock without firing timers, so the next watchdog tick seems to be 20 minutes late.
  vi.setSystemTime(Date.now() + 20 * 60_000);
  vi.advanceTimersByTime(6000);
  expect(sockets).toMatchObject([{ closedFor: 'sleep_resume' }, { closedFor: null }]);
});

it('ignores messages that do not contain a JSON object', () => {
  for (const data of ['{"notification":"a"}', 'garbage', '5', 'null']) sockets[0]!.onmessage?.({ data });
  expect(messages).toEqual([{ notification: 'a' }]);
  // The afterEach hook calls stop again, which is harmless because the socket is already gone by
  // then.
  stop();
  vi.advanceTimersByTime(60_000);
  expect(sockets).toMatchObject([{ closedFor: 'Switching event / unmount' }]);
});
