import { expect, it } from 'vitest';
import { createDesktopBridge, type BridgeHost } from './createDesktopBridge';

function createBridge() {
  const listeners = new Map<string, Set<(value: unknown) => void>>();
  const told: unknown[][] = [];
  const host = {
    environment: {},
    request: async (...message: unknown[]) => void told.push(message),
    notify: (...message: unknown[]) => told.push(message),
    listen: (channel: string, listener: (value: unknown) => void) => {
      const all = listeners.get(channel) ?? new Set();
      listeners.set(channel, all.add(listener));
      return () => all.delete(listener);
    },
  };
  const bridge = createDesktopBridge(host as unknown as BridgeHost);
  const emit = (channel: string, value?: unknown) =>
    listeners.get(channel)?.forEach((listener) => listener(value));
  return { bridge, told, emit };
}

it('answers the watchdog without any code of the page', () => {
  const { told, emit } = createBridge();
  emit('renderer-diagnostic-ping', 7);
  expect(told).toEqual([['renderer-diagnostic-pong', 7]]);
});

it('removes exactly the subscription that was made', () => {
  const { bridge, emit } = createBridge();
  const calls: string[] = [];
  const callback = () => calls.push('same');
  const removeFirst = bridge.onAppCloseRequested(callback);
  bridge.onAppCloseRequested(callback);
  removeFirst();
  removeFirst();
  emit('app-close-requested');
  expect(calls).toEqual(['same']);
});

it('copies the page’s bytes and confirms a close by default', () => {
  const { bridge, told } = createBridge();
  const page = new Uint8Array([1, 2]);
  void bridge.saveAndOpenPdf(page.buffer, 'results');
  void bridge.confirmAppClose();
  expect(told).toEqual([
    ['save-and-open-pdf', { data: page, fileName: 'results' }],
    ['confirm-app-close', true],
  ]);
});
