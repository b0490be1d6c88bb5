/*
 * Covers the naming, saving, opening and printing of PDF files, and the path check of the device
 * logs. Files go to a temporary folder, and the fake shell notes what was opened and can be told
 * to fail. Where a write has to fail in a certain way, the test passes its own write function.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { basename, join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { FakeShell } from '../shell/FakeShell';
import { DeviceSpyLogs } from './deviceSpyLogs';
import { openAndPrintPdf, pdfFileName, saveAndOpenPdf, writePdf } from './pdfFiles';

let root: string;
let shell: FakeShell;
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'tvk-files-'));
  shell = new FakeShell(root);
});
afterEach(() => rmSync(root, { recursive: true }));

const data = new Uint8Array([37, 80, 68, 70]);

describe('PDF files', () => {
  // Blank names get the number passed as the second argument. Folders are dropped for both kinds
  // of slash, and each forbidden character becomes one hyphen.
  it.each([
    ['   ', 'export-7.pdf'],
    [undefined, 'export-7.pdf'],
    ['results', 'results.pdf'],
    ['/etc/../results.pdf', 'results.pdf'],
    ['C:\\races\\results.pdf', 'results.pdf'],
    ['10K: Elite.pdf', '10K- Elite.pdf'],
    ['a<b>|"c"?*.pdf', 'a-b---c---.pdf'],
  ])('get a name that every system accepts: %j becomes %s', (proposed, name) =>
    expect(pdfFileName(proposed, 7)).toBe(name),
  );

  it('get a new name if a viewer has locked the previous file', async () => {
    // The first two names are taken, so the third attempt, with -3, succeeds.
    const locked = new Set(['results.pdf', 'results-2.pdf']);
    const write = async (path: string) => {
      if (locked.has(basename(path))) throw Object.assign(new Error('locked'), { code: 'EBUSY' });
    };
    expect(await writePdf({ data, fileName: 'results' }, root, write)).toBe(join(root, 'results-3.pdf'));
    // A full disk is no matter of the name, so the error is passed on.
    const full = async () => Promise.reject(Object.assign(new Error('full'), { code: 'ENOSPC' }));
    await expect(writePdf({ data, fileName: 'results' }, root, full)).rejects.toThrow('full');
    // If each name is locked, the attempts end with the lock error instead of going on forever.
    const allLocked = async () => Promise.reject(Object.assign(new Error('locked'), { code: 'EPERM' }));
    await expect(writePdf({ data, fileName: 'results' }, root, allLocked)).rejects.toThrow('locked');
  });

  it("are opened in the system's PDF viewer", async () => {
    const path = await saveAndOpenPdf(shell, { data, fileName: 'results' });
    expect(new Uint8Array(readFileSync(path))).toEqual(data);
    expect(shell.opened).toEqual([path]);
    // Set after a successful call, to show that a failure to open rejects the promise.
    shell.openError = 'No application';
    await expect(saveAndOpenPdf(shell, { data, fileName: 'results' })).rejects.toThrow('No application');
  });

  it('are opened in the PDF viewer if they were not printed', async () => {
    const path = await openAndPrintPdf(shell, { data, fileName: 'results' });
    expect(shell.opened).toEqual([]);
    // The first call printed, so nothing was opened. The second is cancelled, and the viewer opens
    // the same path.
    shell.printResult = { printed: false, reason: 'cancelled' };
    expect(await openAndPrintPdf(shell, { data, fileName: 'results' })).toBe(path);
    expect(shell.opened).toEqual([path]);
  });
});

it('writes only to device logs that it created', async () => {
  const logs = new DeviceSpyLogs(shell);
  const filePath = await logs.create({ deviceName: 'Reader #1 / Finish' });
  // The missing token shows up as unknown.
  expect(basename(filePath)).toMatch(/^tvk-device-spy-Reader-1-Finish-unknown-\d+\.log$/);
  expect(await logs.append({ filePath, content: 'a' })).toBe(filePath);
  // Empty content is accepted and leaves the file unchanged.
  expect(await logs.append({ filePath, content: '' })).toBe(filePath);
  expect(readFileSync(filePath, 'utf8')).toBe('a');

  const other = join(root, 'other.log');
  expect(await logs.append({ filePath: other, content: 'a' })).toBeNull();
  expect(logs.reveal({ filePath: other })).toBe(false);
  // The refused append must not have created the file either.
  expect(existsSync(other)).toBe(false);
  expect(logs.reveal({ filePath })).toBe(true);
});
