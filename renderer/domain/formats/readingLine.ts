import { isRecord } from './isRecord';
import { stripTimeZone } from './stripTimeZone';
import { formatWallClock, wallClockMillis } from './wallClock';

/*
 * The format in which readers send readings and store them in backup files, with one JSON object per line:
 * {"tagStr":"E200A1","timestamp":"2024-05-01;10:15:30.250"}
 */

export interface ChipReading {
  chip: string;
  /** Local wall-clock time, "YYYY-MM-DDTHH:mm:ss.SSS". */
  timestamp: string;
}

const MAX_CHIP_LENGTH = 128;
const DATE_AND_TIME = /^(\d{4}-\d\d-\d\d);(\d\d:\d\d:\d\d\.\d{3})$/;

export function parseJsonLine(line: string): Record<string, unknown> | null {
  try {
    const value: unknown = JSON.parse(line);
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}

/** Converts "2024-05-01;10:15:30.250" to "2024-05-01T10:15:30.250". */
function readTime(value: unknown): string | null {
  const parts = typeof value === 'string' ? DATE_AND_TIME.exec(stripTimeZone(value)) : null;
  if (!parts) return null;
  const text = `${parts[1]}T${parts[2]}`;
  const millis = wallClockMillis(text);
  return millis !== null && formatWallClock(millis) === text ? text : null;
}

export function readingOfLine({ tagStr, epc, timestamp }: Record<string, unknown>): ChipReading | null {
  const chip = tagStr || epc;
  if (typeof chip !== 'string' || chip.trim() === '' || chip.length > MAX_CHIP_LENGTH) return null;
  const time = readTime(timestamp);
  return time === null ? null : { chip, timestamp: time };
}

export function lineOfReading({ chip, timestamp }: ChipReading): { tagStr: string; timestamp: string } {
  return { tagStr: chip, timestamp: timestamp.replace('T', ';') };
}

/**
 * The status that a reader sends: {"type":"status","reading":true,"battery":80}. A field is null if the reader does not
 * know its value.
 */
export interface ReaderStatus {
  reading: boolean;
  battery: number | null;
  voltage: number | null;
  temperature: number | null;
  charging: boolean | null;
  detail: string | null;
  /** Whether a time server sets the reader's clock. */
  ntp: boolean;
  /** Local wall-clock time of the reader's clock. */
  time: string | null;
}

const MAX_DETAIL_LENGTH = 120;

const within = (value: unknown, min: number, max: number) =>
  typeof value === 'number' && value >= min && value <= max ? value : null;

export function statusOfLine(fields: Record<string, unknown>): ReaderStatus | null {
  const { type, reading, battery, voltage, temperature, charging, detail, ntp, time } = fields;
  if (type !== 'status' || typeof reading !== 'boolean') return null;
  return {
    reading,
    battery: within(battery, 0, 100),
    voltage: within(voltage, 0, 1000),
    temperature: within(temperature, -100, 200),
    charging: typeof charging === 'boolean' ? charging : null,
    detail: typeof detail === 'string' ? detail.slice(0, MAX_DETAIL_LENGTH) : null,
    ntp: ntp === true,
    time: readTime(time),
  };
}
