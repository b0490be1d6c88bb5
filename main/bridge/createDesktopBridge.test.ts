import { expect, it } from 'vitest';
import { createDesktopBridge, type BridgeHost } from './createDesktopBridge';

function createBridge() {
  const listeners = new Map<string, Set<(value: unknown) => void>>();
  const sent: unknown[][] = [];
  const host = {
    environment: {},
    request: async (...message: unknown[]) => void sent.push(message),
    notify: (...message: unknown[]) => sent.push(message),
    listen: (channel: string, listener: (value: unknown) => void) => {
      const all = listeners.get(channel) ?? new Set();
      listeners.set(channel, all.add(listener));
      return () => all.delete(listener);
    },
  };
  const bridge = createDesktopBridge(host as unknown as BridgeHost);
  const emit = (channel: string, value?: unknown) =>
    listeners.get(channel)?.forEach((listener) => listener(value));
  return { bridge, sent, emit };
}

it("answers the watchdog's ping without involving the page", () => {
  const { sent, emit } = createBridge();
  emit('renderer-diagnostic-ping', 7);
  expect(sent).toEqual([['renderer-diagnostic-pong', 7]]);
});

it('removes one subscription at a time if a callback was subscribed twice', () => {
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

it("sends a PDF's bytes to the main process", () => {
  const { bridge, sent } = createBridge();
  const page = new Uint8Array([1, 2]);
  void bridge.saveAndOpenPdf(page.buffer, 'results');
  void bridge.confirmAppClose();
  expect(sent).toEqual([
    ['save-and-open-pdf', { data: page, fileName: 'results' }],
    ['confirm-app-close', true],
  ]);
});
