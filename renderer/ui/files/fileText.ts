/**
 * The readings of even the largest race need far less space. The limit prevents a wrongly chosen file from filling the
 * memory.
 */
const MAX_FILE_MB = 200;

/**
 * A problem with a file, as a message for the operator. Contains the translation key, and the values of its
 * placeholders.
 */
export interface FileProblem {
  text: string;
  file?: string;
  count?: number;
  name?: string;
}

/**
 * Decodes a file according to its byte order mark. A file without this mark is decoded as UTF-8. If it is not valid
 * UTF-8, it is decoded as Windows-1252.
 */
function decodeImportFileText(bytes: Uint8Array): string {
  const startsWith = (...mark: number[]) => mark.every((byte, index) => bytes[index] === byte);
  const decode = (encoding: string, fatal = false) =>
    new TextDecoder(encoding, { fatal }).decode(bytes).replace(/^\uFEFF/, '');

  if (startsWith(0xef, 0xbb, 0xbf)) return decode('utf-8');
  if (startsWith(0xff, 0xfe)) return decode('utf-16le');
  if (startsWith(0xfe, 0xff)) return decode('utf-16be');
  try {
    return decode('utf-8', true);
  } catch {
    return decode('windows-1252');
  }
}

/** Returns the text of a chosen file, or the reason why it cannot be used. */
export async function readFileText(file: File): Promise<string | FileProblem> {
  const problem = (text: string) => ({ text, file: file.name });
  if (file.size > MAX_FILE_MB * 2 ** 20) return problem('{{file}} is too large.');
  try {
    const bytes = new Uint8Array(await file.arrayBuffer());
    // Lists are often edited in several programs, so one file may contain different line endings.
    const text = decodeImportFileText(bytes).replace(/\r\n?/g, '\n');
    // Zeros at the beginning mean that this is not a text file. Zeros later in the file are accepted, because a device
    // that loses power may write them.
    if (text.slice(0, 64).includes('\0')) return problem('{{file}} is not a text file.');
    return /\S/.test(text) ? text : problem('{{file}} is empty.');
  } catch {
    return problem('{{file}} could not be read.');
  }
}
