import { expect, test } from 'vitest';
import { statusOfLine } from '../../renderer/domain/formats/readingLine';
import { ReaderStart } from './readerStart';

const statusWith = (reading: boolean) => statusOfLine({ type: 'status', reading })!;

test.each([
  [['START', 'SYNC_CLOCK'], 'START'],
  [['START', 'STOP'], null],
  [['START_READER_1', 'START_READER_1'], 'START_READER_1'],
  [['START_READER_1', 'START_READER_2'], 'START_BOTH_READERS'],
  [['START_BOTH_READERS', 'STOP_READER_1'], 'START_READER_2'],
  [['START', 'STOP_READER_2', 'STOP_READER_1'], null],
  [['status: reading'], 'START'],
  [['START_READER_1', 'status: reading'], 'START_READER_1'],
  [['START', 'status: stopped', 'status: reading', 'status: stopped'], null],
  [['status: reading', 'STOP', 'status: reading'], null],
])('restarts a reader after a power loss if it was reading before: after %j, sends %s', (steps, command) => {
  const start = new ReaderStart(null);
  start.handleFirstStatus(statusWith(false));
  for (const step of steps) {
    if (step.startsWith('status')) start.handleStatus(statusWith(step.endsWith('reading')));
    else start.handleCommand(step);
  }
  expect(start.command).toBe(command);
  start.handleFirstStatus(statusWith(false));
  expect(start.needsRestart).toBe(command !== null);
});
