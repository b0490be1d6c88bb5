/** Prevents a wrongly chosen file from filling the memory. Even the largest race needs far less space. */
const MAX_FILE_MB = 200;

/** A message for the operator: the translation key and its placeholder values. */
export interface FileProblem {
  text: string;
  file?: string;
  count?: number;
  name?: string;
}

/**
 * Uses the byte order mark. If there is none, a file is decoded as UTF-8, or as Windows-1252 if it is not valid UTF-8.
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

export async function readFileText(file: File): Promise<string | FileProblem> {
  const problem = (text: string) => ({ text, file: file.name });
  if (file.size > MAX_FILE_MB * 2 ** 20) return problem('{{file}} is too large.');
  try {
    const bytes = new Uint8Array(await file.arrayBuffer());
    // A list that was edited in several programs may contain different line endings.
    const text = decodeImportFileText(bytes).replace(/\r\n?/g, '\n');
    // Zero bytes mean a binary file only if they are near the beginning. A device that loses power may write zeros
    // later in a text file.
    if (text.slice(0, 64).includes('\0')) return problem('{{file}} is not a text file.');
    return /\S/.test(text) ? text : problem('{{file}} is empty.');
  } catch {
    return problem('{{file}} could not be read.');
  }
}
