import {
  closeSync,
  existsSync,
  fsyncSync,
  mkdirSync,
  openSync,
  readFileSync,
  renameSync,
  writeFileSync,
} from 'node:fs';
import { join } from 'node:path';
import { setAside, type DamageListener } from './damage';

/**
 * Each record is a JSON file {`key`, `value`} in the `storage` folder. The desktop application reads the record
 * "user_info" to find the profile's owner.
 */
export class ProfileRecords {
  readonly #folder: string;
  readonly #onDamage: DamageListener;

  constructor(dataFolder: string, onDamage: DamageListener = () => undefined) {
    this.#onDamage = onDamage;
    this.#folder = join(dataFolder, 'storage');
    mkdirSync(this.#folder, { recursive: true, mode: 0o700 });
  }

  read<Value>(key: string): Value | null {
    const file = this.#file(key);
    try {
      return valueIn<Value>(file, key);
    } catch (error) {
      if (!(error instanceof SyntaxError)) throw error;
      const value = this.#readCopy<Value>(key);
      if (value === null) this.#onDamage({ file: setAside(file) });
      else this.write(key, value);
      return value;
    }
  }

  /** After a power cut, the file contains either the complete old record or the complete new one. */
  write(key: string, value: unknown): void {
    for (const file of [this.#file(key), this.#copyFile(key)]) {
      const beside = `${file}.tmp`;
      writeFileSync(beside, JSON.stringify({ key, value }), { mode: 0o600, flush: true });
      renameSync(beside, file);
    }
    flushFolder(this.#folder);
  }

  #readCopy<Value>(key: string): Value | null {
    try {
      return valueIn<Value>(this.#copyFile(key), key);
    } catch {
      return null;
    }
  }

  #file(key: string) {
    return join(this.#folder, `${key}.json`);
  }

  /** The backup copy of a record. Without the record of its owner, a profile would be lost. */
  #copyFile(key: string) {
    return join(this.#folder, `${key}.copy.json`);
  }
}

function valueIn<Value>(file: string, key: string): Value | null {
  if (!existsSync(file)) return null;
  const record = JSON.parse(readFileSync(file, 'utf8')) as { key: string; value: Value } | null;
  return record?.key === key ? record.value : null;
}

/** Makes a rename survive a power cut. Windows does this automatically, and does not allow opening folders. */
function flushFolder(folder: string) {
  if (process.platform === 'win32') return;
  const descriptor = openSync(folder, 'r');
  try {
    fsyncSync(descriptor);
  } finally {
    closeSync(descriptor);
  }
}
