/** Far more than the readings of the largest race; a wrong file must not fill the memory. */
const LARGEST_FILE_MB = 200;

/** What the operator should know about a file: a text's key, with the values of its placeholders. */
export interface FileProblem {
  text: string;
  file?: string;
  count?: number;
  name?: string;
}

/** By the byte order mark; without one as UTF-8, and what is none as the code page of western Windows. */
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

/** The text of a chosen file, or why it has none. */
export async function readFileText(file: File): Promise<string | FileProblem> {
  const problem = (text: string) => ({ text, file: file.name });
  if (file.size > LARGEST_FILE_MB * 2 ** 20) return problem('{{file}} is too large.');
  try {
    const bytes = new Uint8Array(await file.arrayBuffer());
    // Lists grow in several programs: each of their line ends counts, also within one file.
    const text = decodeImportFileText(bytes).replace(/\r\n?/g, '\n');
    // Only the beginning tells: a device that loses its power may leave zeros further on.
    if (text.slice(0, 64).includes('\0')) return problem('{{file}} is not a text file.');
    return /\S/.test(text) ? text : problem('{{file}} is empty.');
  } catch {
    return problem('{{file}} could not be read.');
  }
}
