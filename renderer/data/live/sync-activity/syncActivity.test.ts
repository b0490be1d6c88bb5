import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { LatestPayloadSender } from './LatestPayloadSender';
import { nextSyncActivity, type SyncActivityPayload } from './syncActivityReports';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** `sent` lists the requests as "payload@second". */
function startSender(answer: (signal: AbortSignal) => Promise<void>) {
  const begin = Date.now();
  const sent: string[] = [];
  const onError = vi.fn();
  const sender = new LatestPayloadSender<{ n: number }>({
    onError,
    send: ({ n }, signal) => {
      sent.push(`${n}@${Math.round((Date.now() - begin) / 1000)}`);
      return answer(signal);
    },
  });
  return { sender, sent, onError };
}

const fail = () => Promise.reject(new Error('away'));
const hang = (signal: AbortSignal) =>
  new Promise<void>((_resolve, reject) =>
    signal.addEventListener('abort', () => reject(new Error('aborted'))),
  );

it('sends at most one state every five seconds', async () => {
  const { sender, sent } = startSender(() => Promise.resolve());
  for (let n = 1; n <= 10; n++) {
    sender.update({ n });
    await vi.advanceTimersByTimeAsync(100);
  }
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sent).toEqual(['1@0', '10@5']);
});

it('waits longer after each failure', async () => {
  const { sender, sent } = startSender(fail);
  sender.update({ n: 1 });
  await vi.advanceTimersByTimeAsync(100_000);
  sender.setOnline(false);
  await vi.advanceTimersByTimeAsync(100_000);
  sender.setOnline(true);
  await vi.advanceTimersByTimeAsync(1000);
  expect(sent).toEqual(['1@0', '1@5', '1@15', '1@35', '1@65', '1@95', '1@200']);
});

it('aborts a request that hangs', async () => {
  const { sender, sent, onError } = startSender(hang);
  sender.update({ n: 1 });
  await vi.advanceTimersByTimeAsync(1000);
  sender.update({ n: 2 });
  await vi.advanceTimersByTimeAsync(15_000);
  sender.dispose();
  sender.update({ n: 3 });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(sent).toEqual(['1@0', '2@15']);
  expect(onError).toHaveBeenCalledTimes(1);
});

it('reports the peak number of queued uploads in each burst', () => {
  let last: SyncActivityPayload | null = null;
  const report = (event: string, upload_queue_count: number | null, upload_error?: string) => {
    const next = nextSyncActivity(last, event, { upload_queue_count, upload_error });
    last = next ?? last;
    return next && `${next.status} ${next.upload_peak}`;
  };
  expect([null, 0, 0, 12, 30, 7, 0, 0, 9].map((count) => report('A', count))).toEqual([
    null,
    'IDLE null',
    null,
    'UPLOADING 12',
    'UPLOADING 30',
    'UPLOADING 30',
    'IDLE 30',
    'IDLE null',
    'UPLOADING 9',
  ]);
  expect(report('B', 2, 'refused')).toBe('ERROR 2');
});
