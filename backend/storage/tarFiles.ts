/** The two things an event's archive needs of the tar format: plain files, each with a short name. */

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
  // The sum is taken with blanks in its own place.
  write(CHECKSUM, ' '.repeat(CHECKSUM.length));
  writeNumber(
    CHECKSUM,
    header.reduce((sum, byte) => sum + byte, 0),
  );
  return header;
}

export function packFiles(files: Record<string, string>): Buffer {
  const blocks = Object.entries(files).flatMap(([name, text]) => {
    const content = Buffer.from(text);
    return [headerOf(name, content.length), content, padding(content.length)];
  });
  return Buffer.concat([...blocks, Buffer.alloc(2 * BLOCK)]);
}

/** The texts of an archive's files by name; what is no archive gives none. */
export function unpackFiles(archive: Buffer): Map<string, string> {
  const files = new Map<string, string>();
  for (let position = 0; position + BLOCK <= archive.length;) {
    const header = archive.subarray(position, position + BLOCK);
    const read = ({ offset, length }: Field) =>
      header.toString('latin1', offset, offset + length).replace(/\0.*$/s, '');
    const size = Number.parseInt(read(SIZE), 8);
    if (!read(NAME) || !(size >= 0)) break;
    const start = position + BLOCK;
    files.set(read(NAME), archive.toString('utf8', start, start + size));
    position = start + size + padding(size).length;
  }
  return files;
}
