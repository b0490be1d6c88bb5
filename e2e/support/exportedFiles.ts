/*
 * Reads the files that the application exports, so that tests can check their contents. CSV files
 * arrive as browser downloads. PDF reports are written to a temporary folder, which the
 * application must receive through `env` from `createReportsFolder`; there, `pdfOf` waits for a
 * complete report and `textsOf` extracts its strings.
 */
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { parse } from 'papaparse';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';

/** Returns the rows of the file, with their values by column header. */
export async function downloadCsv(
  page: Page,
  action: () => Promise<unknown>,
): Promise<Record<string, string>[]> {
  // Starts to wait before the action runs, so that a fast download is not missed.
  const [download] = await Promise.all([page.waitForEvent('download'), action()]);
  const text = await readFile(await download.path(), 'utf8');
  // The first row holds the headers. An empty file gives no rows, and a missing cell becomes an
  // empty string.
  const [headers = [], ...rows] = parse<string[]>(text, { delimiter: ';' }).data;
  return rows.map((cells) =>
    Object.fromEntries(headers.map((header, index) => [header, cells[index] ?? ''])),
  );
}

/** On Windows no script can replace the PDF viewer, so a real one would open. */
export const itWithReports = it.skipIf(process.platform === 'win32');

export function createReportsFolder() {
  const folder = mkdtempSync(join(tmpdir(), 'tvk-'));
  // These scripts do nothing. As their folder comes first in `PATH`, the system finds them instead
  // of the real commands that open a file on Linux and macOS.
  for (const opener of ['xdg-open', 'open'])
    writeFileSync(join(folder, opener), '#!/bin/sh\n', { mode: 0o755 });
  const reportName = () => readdirSync(folder).find((name) => name.endsWith('.pdf'));

  return {
    env: { TMPDIR: folder, TEMP: folder, PATH: `${folder}${delimiter}${process.env.PATH}` },
    async pdfOf(action: () => Promise<unknown>) {
      await action();
      // Latin-1 maps each byte to one character, so binary parts stay intact and the patterns
      // below can search the file.
      const read = () => (reportName() ? readFileSync(join(folder, reportName()!), 'latin1') : '');
      // `%%EOF` marks the end of a PDF. Until it appears, the report may be only half written.
      await expect.poll(() => read().includes('%%EOF'), { timeout: 20_000 }).toBe(true);
      const [fileName, bytes] = [reportName()!, read()];
      // The new ending hides this report from `reportName`, so that the next call finds only the
      // next one.
      renameSync(join(folder, fileName), join(folder, `${fileName}.read`));
      return { fileName, bytes, texts: textsOf(bytes) };
    },
    remove: () => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }),
  };
}

/**
 * Returns the strings in drawing order. The PDF stores them as glyph numbers, and each font has a table that maps these
 * numbers to characters.
 */
function textsOf(pdf: string): string[] {
  // The line break before the number keeps a search for object 2 from finding object 12. An
  // unknown object gives an empty string.
  const objectOf = (number: string | undefined) =>
    new RegExp(`\\n${number} 0 obj[^]*?endobj`).exec(pdf)?.[0] ?? '';
  // Follows the references from the font's name to its description, and from there to its table.
  // An entry `<0024><0041>` maps glyph 0024 to character 0x41, which is `A`.
  const lettersOf = (font: string) => {
    const description = objectOf(new RegExp(`/${font} (\\d+) 0 R`).exec(pdf)?.[1]);
    const table = objectOf(/\/ToUnicode (\d+) 0 R/.exec(description)?.[1]);
    const entries = [...table.matchAll(/<(\w{4})><(\w{4})>/g)];
    return new Map(entries.map(([, glyph, code]) => [glyph, String.fromCharCode(parseInt(code!, 16))]));
  };

  const fonts = new Map<string, ReturnType<typeof lettersOf>>();
  // Each text block names its font first, and each font's table is read only once.
  return [...pdf.matchAll(/BT\n\/(F\d+) [^]*?\nET/g)].map(([block, font = '']) => {
    if (!fonts.has(font)) fonts.set(font, lettersOf(font));
    // Every four digits are one glyph: `<00240025>` holds two. A glyph without an entry becomes
    // `?`.
    const lines = [...block.matchAll(/<(\w*)> Tj/g)].map(([, glyphs = '']) =>
      glyphs.replace(/\w{4}/g, (glyph) => fonts.get(font)!.get(glyph) ?? '?'),
    );
    return lines.join(' ');
  });
}
