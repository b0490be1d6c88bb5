import { closeSync, fsyncSync, mkdirSync, openSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { setAside, type TellDamage } from './damage';

/**
 * Small records of the profile, one JSON file {`key`, `value`} each, in the `storage` folder. The application reads
 * "user_info" there to find the profile's owner.
 */
export class KeptRecords {
  readonly #folder: string;
  readonly #tellDamage: TellDamage;

  constructor(dataFolder: string, tellDamage: TellDamage = () => undefined) {
    this.#tellDamage = tellDamage;
    this.#folder = join(dataFolder, 'storage');
    mkdirSync(this.#folder, { recursive: true, mode: 0o700 });
  }

  read<Value>(key: string): Value | null {
    const file = this.#file(key);
    try {
      const record = JSON.parse(readFileSync(file, 'utf8')) as { key: string; value: Value } | null;
      return record?.key === key ? record.value : null;
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === 'ENOENT') return null;
      if (!(error instanceof SyntaxError)) throw error;
      this.#tellDamage({ file: setAside(file) });
      return null;
    }
  }

  /** A power cut leaves the old record or the new one, never half of it. */
  write(key: string, value: unknown): void {
    const file = this.#file(key);
    const beside = `${file}.tmp`;
    writeFileSync(beside, JSON.stringify({ key, value }), { mode: 0o600, flush: true });
    renameSync(beside, file);
    flushFolder(this.#folder);
  }

  #file(key: string) {
    return join(this.#folder, `${key}.json`);
  }
}

/** Makes a renamed file's new name durable; Windows does so by itself and refuses to open folders. */
function flushFolder(folder: string) {
  if (process.platform === 'win32') return;
  const descriptor = openSync(folder, 'r');
  try {
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}
