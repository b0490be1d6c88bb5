/** The part of the tar format that an event's archive needs: plain files with short names. */

const BLOCK = 512;

interface Field {
  offset: number;
  length: number;
}
const NAME: Field = { offset: 0, length: 100 };
const MODE: Field = { offset: 100, length: 8 };
const SIZE: Field = { offset: 124, length: 12 };
const MODIFIED: Field = { offset: 136, length: 12 };
const CHECKSUM: Field = { offset: 148, length: 8 };
const TYPE: Field = { offset: 156, length: 1 };
const MAGIC: Field = { offset: 257, length: 8 };

const REGULAR_FILE = '0';
const FORMAT = 'ustar\x0000';

const padding = (size: number) => Buffer.alloc((BLOCK - (size % BLOCK)) % BLOCK);

function headerOf(name: string, size: number): Buffer {
  const header = Buffer.alloc(BLOCK);
  const write = ({ offset }: Field, text: string) => header.write(text, offset, 'latin1');
  const writeNumber = (field: Field, value: number) =>
    write(field, value.toString(8).padStart(field.length - 1, '0'));
  write(NAME, name);
  writeNumber(MODE, 0o644);
  writeNumber(SIZE, size);
  writeNumber(MODIFIED, Math.floor(Date.now() / 1000));
  write(TYPE, REGULAR_FILE);
  write(MAGIC, FORMAT);
  // The checksum is computed as if its own field contained blanks.
  write(CHECKSUM, ' '.repeat(CHECKSUM.length));
  writeNumber(
    CHECKSUM,
    header.reduce((sum, byte) => sum + byte, 0),
  );
  return header;
}

export function packFile(name: string, text: string): Buffer {
  const content = Buffer.from(text);
  return Buffer.concat([headerOf(name, content.length), content, padding(content.length)]);
}

export const END_OF_FILES = Buffer.alloc(2 * BLOCK);

export interface PackedFile {
  name: string;
  content: Buffer;
}

/** Yields each file as soon as it is complete. Yields nothing if the data is not an archive. */
export async function* unpackFiles(
  archive: AsyncIterable<Buffer>,
  largestFile: number,
): AsyncGenerator<PackedFile, undefined> {
  const parts = archive[Symbol.asyncIterator]();
  let read: Buffer = Buffer.alloc(0);

  /** Returns fewer bytes at the end of the data. */
  async function take(count: number): Promise<Buffer> {
    const coming = [read];
    let length = read.length;
    while (length < count) {
      const part = await parts.next();
      if (part.done) break;
      coming.push(part.value);
      length += part.value.length;
    }
    const all = coming.length === 1 ? read : Buffer.concat(coming);
    read = all.subarray(count);
    return all.subarray(0, count);
  }

  try {
    for (;;) {
      const header = await take(BLOCK);
      const field = ({ offset, length }: Field) =>
        header.toString('latin1', offset, offset + length).replace(/\0.*$/s, '');
      const name = field(NAME);
      const size = Number.parseInt(field(SIZE), 8);
      if (!name || !(size >= 0)) return;
      if (size > largestFile) throw new Error(`The file "${name}" is too large.`);
      yield { name, content: await take(size) };
      await take(padding(size).length);
    }
  } finally {
    await parts.return?.();
  }
}
