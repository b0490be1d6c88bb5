import { StringDecoder } from 'node:string_decoder';
import { parseJsonLine, readingOfLine, statusOfLine } from '../../renderer/domain/formats/readingLine';
import { wallClockNow } from '../storage/wallClockNow';
import type { Decoder, ReaderProtocol, TrafficUnit } from './readerProtocol';

const MAX_LINE_LENGTH = 4096;
/** If a reader stops in the middle of a line, its next object may follow without a line feed. */
const NEXT_OBJECT = /(?=\{\s*"(?:tagStr|epc|timestamp|type)")/;

const CHIP_FIELD = /"(?:tagStr|epc)"/;

function unitOf(text: string): TrafficUnit {
  const fields = parseJsonLine(text) ?? {};
  const [status, reading] = [statusOfLine(fields), readingOfLine(fields)];
  return { text, status, reading, isLostReading: !reading && CHIP_FIELD.test(text) };
}

function unitsOf(line: string): TrafficUnit[] {
  const text = line.trim();
  if (text === '') return [];
  if (text.length <= MAX_LINE_LENGTH) {
    const unit = unitOf(text);
    if (unit.reading || unit.status) return [unit];
  }
  return text
    .split(NEXT_OBJECT)
    .map((part) => (part.length > MAX_LINE_LENGTH ? { text: part.slice(0, MAX_LINE_LENGTH) } : unitOf(part)));
}

function* unitsOfAll(lines: readonly string[]): Generator<TrafficUnit> {
  for (const line of lines) yield* unitsOf(line);
}

function createDecoder(): Decoder {
  const characters = new StringDecoder('utf8');
  let unfinished = '';
  return {
    take(packet) {
      const lines = (unfinished + characters.write(packet)).split('\n');
      unfinished = lines.pop()!;
      // If a line never ends, only its last part is kept, because a reading may begin there.
      if (unfinished.length > 2 * MAX_LINE_LENGTH) {
        lines.push(unfinished.slice(0, MAX_LINE_LENGTH));
        unfinished = unfinished.slice(-MAX_LINE_LENGTH);
      }
      return unitsOfAll(lines);
    },
    end: () => unitsOf(unfinished),
  };
}

/** TVK's own open protocol, described on the help page "reader-protocol": one JSON object per line. */
export const lineProtocol: ReaderProtocol = {
  name: 'lines',
  createDecoder,
  encode(command, { llrp_antennas, llrp_antenna_mux_ms }) {
    const time = command === 'SYNC_CLOCK' ? wallClockNow().replace('T', ';') : undefined;
    const settings = command.startsWith('START') && {
      antennas: llrp_antennas ?? undefined,
      mux_ms: llrp_antenna_mux_ms ?? undefined,
    };
    return Buffer.from(`${JSON.stringify({ command, time, ...settings })}\n`);
  },
};
