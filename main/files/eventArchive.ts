/*
 * Asks for the file to export an event to or import it from; nothing is read or written here.
 */
import { resolve } from 'node:path';
import type { DesktopShell, ShellWindow } from '../shell/DesktopShell';

const ARCHIVE = { name: 'Tavik Event Archive', extension: 'tar.gz' };

export function selectExportPath(
  shell: DesktopShell,
  window: ShellWindow | null,
  defaultPath: string | undefined,
): Promise<string | null> {
  // A bare name lands in the documents folder, while an absolute path is kept. An empty or absent
  // one gets a name with the current time.
  const proposed = resolve(shell.folders.documents, defaultPath || `event-export-${Date.now()}.tar.gz`);
  return shell.showSaveDialog(
    { title: 'Export event to file', defaultPath: proposed, filter: ARCHIVE },
    window,
  );
}

export function selectImportPath(shell: DesktopShell, window: ShellWindow | null): Promise<string | null> {
  return shell.showOpenDialog({ title: 'Import event from file', filter: ARCHIVE }, window);
}
