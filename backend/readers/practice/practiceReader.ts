import { lineOfReading, parseJsonLine, type ChipReading } from '../../../renderer/domain/formats/readingLine';
import { formatWallClock, wallClockMillis } from '../../../renderer/domain/formats/wallClock';

const SWITCH = /^(START|STOP)(?:_READER_([12])|_BOTH_READERS)?$/;

/** A reader that uses the line protocol, without telemetry. `practiceLines.ts` provides the connection. */
export class PracticeReader {
  /** Called with the lines that the reader sends, without line feeds. */
  readonly listeners = new Set<(lines: string[]) => void>();
  readonly #readings: ChipReading[] = [];
  /** Some models contain two readers in one box. */
  readonly #startedUnits = new Set<string>();
  #clockAhead = 0;

  get isReading(): boolean {
    return this.#startedUnits.size > 0;
  }

  get statusLine(): string {
    const time = this.#now.replace('T', ';');
    return JSON.stringify({ type: 'status', reading: this.isReading, time });
  }

  get #now(): string {
    return formatWallClock(wallClockMillis(Date.now())! + this.#clockAhead);
  }

  /** Returns false if the reader is stopped. Readings are kept for a rewind even if nothing is connected. */
  read(chip: string, timestamp = this.#now): boolean {
    if (!this.isReading) return false;
    this.#readings.push({ chip, timestamp });
    this.#send([{ chip, timestamp }]);
    return true;
  }

  handleLine(line: string): void {
    const { command, time } = parseJsonLine(line) ?? {};
    if (typeof command !== 'string') return;
    const [name, from = '', to = ''] = command.split(';');
    const [, action, unit] = SWITCH.exec(command) ?? [];
    if (action) this.#switch(action === 'START', unit ? [unit] : ['1', '2']);
    else if (name === 'SYNC_CLOCK') this.#setClock(String(time).replace(';', 'T'));
    else if (name === 'REWIND') {
      this.#send(this.#readings.filter(({ timestamp }) => timestamp >= from && timestamp <= `${to}.999`));
    }
  }

  #switch(isOn: boolean, units: string[]) {
    for (const unit of units) {
      if (isOn) this.#startedUnits.add(unit);
      else this.#startedUnits.delete(unit);
    }
    for (const listener of this.listeners) listener([this.statusLine]);
  }

  #setClock(time: string) {
    const newTime = wallClockMillis(time);
    if (newTime !== null) this.#clockAhead = newTime - wallClockMillis(Date.now())!;
  }

  #send(readings: ChipReading[]) {
    const lines = readings.map((reading) => JSON.stringify(lineOfReading(reading)));
    if (lines.length > 0) for (const listener of this.listeners) listener(lines);
  }
}
