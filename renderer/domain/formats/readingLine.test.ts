/*
 * Sends single lines through `parseJsonLine` and `readingOfLine`, and expects a chip with a local
 * timestamp, or null.
 */
import { expect, test } from 'vitest';
import { parseJsonLine, readingOfLine } from './readingLine';

const reading = (chip: string) => ({ chip, timestamp: '2024-05-01T10:15:30.250' });

test.each([
  ['{"tagStr":"E1","epc":"E2","timestamp":"2024-05-01;10:15:30.250"}', reading('E1')],
  ['{"tagStr":"","epc":"E2","timestamp":"2024-05-01;10:15:30.250+02:00"}\r', reading('E2')],
  ['{"tagStr":"E1","timestamp":"2024-05-01T10:15:30.250"}', null],
  ['{"tagStr":"E1","timestamp":"2024-02-31;10:15:30.250"}', null],
  ['{"tagStr":"E1","timestamp":"2024-05-01;24:00:00.000"}', null],
  ['{"tagStr":17,"timestamp":"2024-05-01;10:15:30.250"}', null],
  ['{"tagStr":"E1","timest', null],
  ['null', null],
])('parses the line %s that a reader sent', (line, expected) => {
  // `readingOfLine` destructures its argument, so the null that `parseJsonLine` returns for a
  // cut-off line must not reach it.
  const fields = parseJsonLine(line);
  expect(fields && readingOfLine(fields)).toEqual(expected);
});
