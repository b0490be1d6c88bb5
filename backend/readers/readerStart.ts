import type { ReaderStatus } from '../../renderer/domain/formats/readingLine';

const SWITCH = /^(START|STOP)(?:_READER_([12])|_BOTH_READERS)?$/;

/** Whether a reader is to read. Without power it forgets that itself, and comes back standing still. */
export class ReaderStart {
  #isReading = false;
  #standsStill = false;

  /** `command` makes it read as it did; null: somebody has stopped it. */
  constructor(public command: string | null) {}

  get standsStill(): boolean {
    return this.#standsStill;
  }

  /** The first status over a new line. */
  meet({ reading }: ReaderStatus): void {
    this.#isReading = false;
    this.#standsStill = !reading && this.command !== null;
  }

  /** Only a change tells that somebody has switched it: what comes after a command may have been sent before it. */
  hear({ reading }: ReaderStatus): void {
    if (reading === this.#isReading) return;
    this.#isReading = reading;
    this.#standsStill = false;
    this.command = reading ? (this.command ?? 'START') : null;
  }

  /** The operator sends a command. Some readers are two in one box. */
  send(command: string): void {
    const [, action, unit] = SWITCH.exec(command) ?? [];
    if (!action) return;
    const isOtherOn = unit !== undefined && this.command !== null && this.command !== `START_READER_${unit}`;
    if (action === 'START') this.command = isOtherOn ? 'START_BOTH_READERS' : command;
    else this.command = isOtherOn ? `START_READER_${3 - Number(unit)}` : null;
    this.#standsStill &&= this.command !== null;
  }
}
