/*
 * Writes PDF data into the shell's temporary folder, then opens or prints the file. Both exported
 * shell functions wait for writePdf and go on with the path it returns, which can differ from the
 * proposed name when an earlier file is locked. The shell reports a failed opening as a non-empty
 * string, which becomes a thrown error here.
 */
import { writeFile } from 'node:fs/promises';
import { basename, extname, join } from 'node:path';
import { fileNameOf } from '../../renderer/domain/formats/fileNameOf';
import type { PdfFile } from '../bridge/channels';
import type { DesktopShell } from '../shell/DesktopShell';

/** A PDF viewer may lock the previous file of the same name. */
const LOCK_ERRORS = new Set(['EBUSY', 'EPERM', 'EACCES']);
const MAX_NAME_SUFFIX = 9;

/** Changes the proposed name so that every system can write and open it. */
export function pdfFileName(proposed: unknown, now: number): string {
  // Keeps only the last non-empty part of a path, so 'out/a.pdf' and 'out/a.pdf/' both give
  // 'a.pdf'.
  const lastPart = String(proposed ?? '')
    .trim()
    .split(/[\\/]/)
    .findLast((part) => part !== '');
  const name = fileNameOf(lastPart ?? '');
  if (!name) return `export-${now}.pdf`;
  return name.endsWith('.pdf') ? name : `${name}.pdf`;
}

type WriteFile = (path: string, data: Uint8Array) => Promise<void>;

export async function writePdf(
  { data, fileName }: PdfFile,
  folder: string,
  write: WriteFile = writeFile,
): Promise<string> {
  const name = pdfFileName(fileName, Date.now());
  const stem = basename(name, extname(name));
  // Gives the suffixes -2 to -9, so report.pdf has nine candidates in total, up to report-9.pdf.
  const otherNames = Array.from({ length: MAX_NAME_SUFFIX - 1 }, (_, index) => `${stem}-${index + 2}.pdf`);
  let failure: unknown;
  for (const candidate of [name, ...otherNames]) {
    const path = join(folder, candidate);
    try {
      await write(path, data);
      return path;
    } catch (error) {
      if (!LOCK_ERRORS.has((error as NodeJS.ErrnoException).code ?? '')) throw error;
      // Keeps the first lock error, which belongs to the name that was asked for.
      failure ??= error;
    }
  }
  throw failure;
}

async function openOrFail(shell: DesktopShell, path: string): Promise<string> {
  const error = await shell.openPath(path);
  if (error) throw new Error(error);
  return path;
}

export async function saveAndOpenPdf(shell: DesktopShell, pdf: PdfFile): Promise<string> {
  return openOrFail(shell, await writePdf(pdf, shell.folders.temporary));
}

/** If the file was not printed, it is opened, so that the operator can print it. */
export async function openAndPrintPdf(shell: DesktopShell, pdf: PdfFile): Promise<string> {
  const path = await writePdf(pdf, shell.folders.temporary);
  const result = await shell.printPdf(path);
  if (result.printed || !result.reason) return path;
  // If opening rejects, the operator sees the reason for the failed print instead.
  const openError = await shell.openPath(path).catch(() => `Print failed: ${result.reason}`);
  if (openError) throw new Error(openError);
  return path;
}
