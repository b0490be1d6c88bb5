// @vitest-environment happy-dom
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { formatDeviceSpyLine, shortenLogPath, SpyRecording } from './deviceSpyModel';
import { DeviceSpyProvider, useDeviceSpy } from './DeviceSpyProvider';

/**
 * Vitest moves `vi.mock` calls above the imports, so the factory can only use values that
 * `vi.hoisted` creates equally early. The text sits in an object, so the mock can extend it and
 * the tests can read the result.
 */
const log = vi.hoisted(() => ({ text: '' }));
vi.mock('../../data/desktopBridge', () => ({
  desktopBridge: {
    createDeviceSpyLog: async () => '/logs/spy.log',
    appendDeviceSpyLog: async ({ content }: { content: string }) => (log.text += content),
  },
}));

test('shortens long file paths in log lines', () => {
  // A timestamp without a zone is parsed as local time, so the expected hour is the same in every
  // time zone. The line break at the end of the payload is trimmed.
  const event = { timestamp: '2024-05-01T08:05:03.007', direction: 'rx', protocol: 'llrp', payload: 'A\n' };
  expect(formatDeviceSpyLine(event)).toBe('[08:05:03.007] RX   [llrp] A');
  expect(formatDeviceSpyLine({ timestamp: 'soon', payload: 'A' })).toBe('[--:--:--.---] INFO A');
  expect(shortenLogPath('C:\\Users\\user\\Documents\\x.log')).toBe('C:/Users/.../Documents/x.log');
});

test('writes one batch of lines at a time', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const lengths: number[] = [];
  const recording = new SpyRecording('', (content) => {
    lengths.push(content.length);
    return new Promise((written) => setTimeout(written, 1000));
  });
  // Each call adds 999 characters and a line break, so 1000. After 16 calls the buffer holds
  // 16,000, below the limit of 16,384; the 17th call makes it 17,000 and flushes at once. The last
  // three lines wait for the timer.
  for (let line = 0; line < 20; line += 1) recording.add(['x'.repeat(999)]);
  // The 300 ms timer has fired by now, but its batch is still queued behind the first append,
  // which takes 1000 ms.
  await vi.advanceTimersByTimeAsync(999);
  expect(lengths).toEqual([17_000]);
  await vi.advanceTimersByTimeAsync(1);
  expect(lengths).toEqual([17_000, 3000]);
});

test('records all lines, although the window shows only the latest ones', async () => {
  const sessions: string[] = [];
  const backend = new FakeBackend({
    // `push` returns the new length, so one expression both notes the call and gives the backend a
    // string to return.
    setDeviceSpySession: ({ device_token, active }) => String(sessions.push(`${device_token} ${active}`)),
  });
  const { result } = renderHookInPage(useDeviceSpy, { backend, wrapper: DeviceSpyProvider });
  const open = (device_token: string) => act(() => result.current.openDeviceSpy({ device_token }));
  const sendTraffic = (payload: string) => backend.send('DeviceSpyEvent', { deviceSpyEvent: { payload } });
  const shown = () => screen.getByRole('log', { hidden: true }).textContent;

  open('R1');
  await screen.findByText('Waiting for device traffic...');
  sendTraffic('first');
  await waitFor(() => expect(shown()).toContain('first'));
  fireEvent.click(screen.getByText('Record'));
  await screen.findByText('Device Spy recording started');
  // Together with 'first' this makes 5001 lines, one more than the window keeps.
  for (let line = 1; line <= 5000; line += 1) sendTraffic(`line ${line}`);
  await waitFor(() => expect(shown()).toContain('line 5000'));
  expect(shown()).not.toContain('first');

  open('R2');
  fireEvent.click(await screen.findByText('Cancel'));
  // Cancelling leaves the first device registered and never registers the second.
  expect(sessions).toEqual(['R1 true']);
  open('R2');
  fireEvent.click(await screen.findByText('Switch device'));
  await screen.findByText('Device Spy recording stopped');
  expect(shown()).toBe('Waiting for device traffic...');
  // 'first' arrived before recording began, yet it opens the log, because starting a recording
  // also writes the lines already held. The stop notice appears after the last append, so the log
  // is complete here.
  expect(log.text).toMatch(/^.*first\n(.*line \d+\n){5000}$/);
  await waitFor(() => expect(sessions).toEqual(['R1 true', 'R1 false', 'R2 true']));
});
