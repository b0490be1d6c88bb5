/*
 * Creates log files in the documents folder and remembers their paths in memory. Appending and
 * revealing accept just those paths, so a log from an earlier run is refused after a restart.
 */
import { appendFile, mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import type { DesktopShell } from '../shell/DesktopShell';

/**
 * Reduces text to letters, digits, underscores and single hyphens: Reader #1 / Finish becomes
 * Reader-1-Finish. If nothing is left, the fallback is used.
 */
function spyLogSlug(value: unknown, fallback: string): string {
  const slug = String(value ?? '')
    .trim()
    .replace(/[^A-Za-z0-9_-]+/g, '-')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '');
  return slug || fallback;
}

/** Logs of the data that a timing device sent. Only files created here can be written or shown. */
export class DeviceSpyLogs {
  private readonly issuedSpyLogPaths = new Set<string>();

  constructor(private readonly shell: DesktopShell) {}

  async create({ deviceName, deviceToken }: { deviceName?: string; deviceToken?: string }): Promise<string> {
    const { documents } = this.shell.folders;
    const device = `${spyLogSlug(deviceName, 'device')}-${spyLogSlug(deviceToken, 'unknown')}`;
    const path = join(documents, `tvk-device-spy-${device}-${Date.now()}.log`);
    await mkdir(documents, { recursive: true });
    // Creates the file even if no data follows, so there is something to show.
    await appendFile(path, '');
    this.issuedSpyLogPaths.add(path);
    return path;
  }

  async append({ filePath, content }: { filePath: string; content?: string }): Promise<string | null> {
    // Null tells the caller that the path was refused; empty content still returns the path.
    if (!this.issuedSpyLogPaths.has(filePath)) return null;
    if (content) await appendFile(filePath, String(content));
    return filePath;
  }

  reveal({ filePath }: { filePath: string }): boolean {
    if (!this.issuedSpyLogPaths.has(filePath)) return false;
    this.shell.showInFolder(filePath);
    return true;
  }
}
