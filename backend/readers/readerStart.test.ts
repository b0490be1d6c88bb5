import { expect, test } from 'vitest';
import { statusOfLine } from '../../renderer/domain/formats/readingLine';
import { ReaderStart } from './readerStart';

const told = (reading: boolean) => statusOfLine({ type: 'status', reading })!;

test.each([
  [['START', 'SYNC_CLOCK'], 'START'],
  [['START', 'STOP'], null],
  [['START_READER_1', 'START_READER_1'], 'START_READER_1'],
  [['START_READER_1', 'START_READER_2'], 'START_BOTH_READERS'],
  [['START_BOTH_READERS', 'STOP_READER_1'], 'START_READER_2'],
  [['START', 'STOP_READER_2', 'STOP_READER_1'], null],
  [['told: reading'], 'START'],
  [['START_READER_1', 'told: reading'], 'START_READER_1'],
  [['START', 'told: still', 'told: reading', 'told: still'], null],
  [['told: reading', 'STOP', 'told: reading'], null],
])('after %j a reader that lost its power is sent %s', (steps, command) => {
  const start = new ReaderStart(null);
  start.meet(told(false));
  for (const step of steps) {
    if (step.startsWith('told')) start.hear(told(step.endsWith('reading')));
    else start.send(step);
  }
  expect(start.command).toBe(command);
  start.meet(told(false));
  expect(start.standsStill).toBe(command !== null);
});
