/*
 * Turns device spy events into single text lines and collects such lines into batches for a log
 * file. The class does not touch the file itself: it hands text to the `append` callback, either
 * when enough has gathered or after a short delay. Whoever ends a recording has to call `flush`
 * and await it, or the last lines may still be in the buffer.
 */
import { format, isValid } from 'date-fns';
import type { DeviceSpyEvent } from '../../domain/generated/records';

const WHOLE_PATH_PARTS = 4;

export function formatDeviceSpyLine({ timestamp, direction, protocol, payload }: DeviceSpyEvent): string {
  // A missing timestamp becomes an invalid date and gets the placeholder, because `format` throws
  // on invalid dates.
  const instant = new Date(timestamp ?? NaN);
  const time = isValid(instant) ? format(instant, 'HH:mm:ss.SSS') : '--:--:--.---';
  // With `||`, a blank direction also falls back to INFO. Padding to four characters aligns RX
  // with INFO.
  const mark = (direction?.trim().toUpperCase() || 'INFO').padEnd(4);
  const kind = protocol?.trim() ? ` [${protocol.trim()}] ` : ' ';
  return `[${time}] ${mark}${kind}${payload?.trim() ?? ''}`;
}

export function shortenLogPath(path: string): string {
  const slashed = path.replaceAll('\\', '/');
  const parts = slashed.split('/').filter(Boolean);
  // 'C:/Users/user/Documents/x.log' has five parts, so the middle is replaced:
  // 'C:/Users/.../Documents/x.log'.
  return parts.length <= WHOLE_PATH_PARTS
    ? slashed
    : [...parts.slice(0, 2), '...', ...parts.slice(-2)].join('/');
}

const FLUSH_MS = 300;
const FLUSH_LENGTH = 16_384;

/** Each batch waits until the previous batch is written, so that the lines stay in order. */
export class SpyRecording {
  #buffer = '';
  #timer: ReturnType<typeof setTimeout> | undefined;
  #appends: Promise<unknown> = Promise.resolve();

  /** The promise that `append` returns must not reject. */
  constructor(
    readonly filePath: string,
    private readonly append: (content: string) => Promise<unknown>,
  ) {}

  add(lines: readonly string[]): void {
    for (const line of lines) this.#buffer += `${line}\n`;
    // The timer is started by the first waiting line and not restarted by later ones, so steady
    // traffic cannot postpone the flush.
    if (this.#buffer.length >= FLUSH_LENGTH) void this.flush();
    else this.#timer ??= setTimeout(() => void this.flush(), FLUSH_MS);
  }

  flush(): Promise<unknown> {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    // The buffer is emptied before the append starts, so lines that arrive during a slow write go
    // into the next batch and are not written twice.
    const content = this.#buffer;
    this.#buffer = '';
    if (content) this.#appends = this.#appends.then(() => this.append(content));
    // Even with an empty buffer, the caller gets the promise for all the earlier appends and can
    // wait for them.
    return this.#appends;
  }
}
