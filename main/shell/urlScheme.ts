import { mkdirSync, writeFileSync } from 'node:fs';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { mustRun } from './runCommand';

const DESKTOP_ENTRY = 'tvk-address-handler.desktop';

/**
 * The system runs the command with the URL as the last argument. Only this user's settings change. Returns false on
 * systems where a program cannot register itself.
 */
export async function registerUrlScheme(scheme: string, command: string[]): Promise<boolean> {
  if (process.platform === 'linux') return registerWithDesktop(scheme, command);
  if (process.platform !== 'win32') return false;
  for (const change of registryChanges(scheme, command)) await mustRun(['reg', 'add', ...change, '/f']);
  return true;
}

async function registerWithDesktop(scheme: string, command: string[]): Promise<boolean> {
  const applications = join(process.env.XDG_DATA_HOME || join(homedir(), '.local', 'share'), 'applications');
  mkdirSync(applications, { recursive: true });
  writeFileSync(join(applications, DESKTOP_ENTRY), desktopEntry(scheme, command));

  const type = `x-scheme-handler/${scheme}`;
  await mustRun(['xdg-mime', 'default', DESKTOP_ENTRY, type]);
  return (await mustRun(['xdg-mime', 'query', 'default', type])) === DESKTOP_ENTRY;
}

export function desktopEntry(scheme: string, command: string[]): string {
  return `[Desktop Entry]
Type=Application
Name=TVK
Exec=${command.map(desktopArgument).join(' ')} %u
MimeType=x-scheme-handler/${scheme};
NoDisplay=true
`;
}

/** Quotes only where necessary, because some small desktops split the line at spaces and ignore quotes. */
function desktopArgument(text: string): string {
  const quoted = /[\s"'\\<>~|&;$*?#()`]/.test(text) ? `"${text.replace(/["`$\\]/g, '\\$&')}"` : text;
  // In a desktop file, the command line is escaped again, and "%" marks its fields.
  return quoted.replaceAll('\\', '\\\\').replaceAll('%', '%%');
}

export function registryChanges(scheme: string, command: string[]): string[][] {
  const key = `HKCU\\Software\\Classes\\${scheme}`;
  const commandLine = [...command, '%1'].map((argument) => `"${argument}"`).join(' ');
  return [
    [key, '/ve', '/d', 'URL:TVK'],
    [key, '/v', 'URL Protocol', '/d', ''],
    [`${key}\\shell\\open\\command`, '/ve', '/d', commandLine],
  ];
}
