import type { ReaderStatus } from '../../renderer/domain/formats/readingLine';

const SWITCH = /^(START|STOP)(?:_READER_([12])|_BOTH_READERS)?$/;

/** Remembers whether a reader should be reading, because a reader that loses power forgets this. */
export class ReaderStart {
  #isReading = false;
  #needsRestart = false;

  /** `command` last started the reader. Null means that the reader was stopped on purpose. */
  constructor(public command: string | null) {}

  get needsRestart(): boolean {
    return this.#needsRestart;
  }

  handleFirstStatus({ reading }: ReaderStatus): void {
    this.#isReading = false;
    this.#needsRestart = !reading && this.command !== null;
  }

  /**
   * Only a change of the status counts, because an unchanged status may have been sent before the latest command took
   * effect.
   */
  handleStatus({ reading }: ReaderStatus): void {
    if (reading === this.#isReading) return;
    this.#isReading = reading;
    this.#needsRestart = false;
    this.command = reading ? (this.command ?? 'START') : null;
  }

  /** Some models are two readers in one box. */
  handleCommand(command: string): void {
    const [, action, unit] = SWITCH.exec(command) ?? [];
    if (!action) return;
    const isOtherOn = unit !== undefined && this.command !== null && this.command !== `START_READER_${unit}`;
    if (action === 'START') this.command = isOtherOn ? 'START_BOTH_READERS' : command;
    else this.command = isOtherOn ? `START_READER_${3 - Number(unit)}` : null;
    this.#needsRestart &&= this.command !== null;
  }
}
