import { expect, it } from 'vitest';
import { desktopEntry, registryChanges } from './urlScheme';

const lineOf = (...command: string[]) => /^Exec=(.*)$/m.exec(desktopEntry('tavik-kv', command))?.[1];

it('quotes special characters in the command for Linux desktops', () => {
  expect(lineOf('/usr/bin/node', '/home/inés/tvk/main.js')).toBe('/usr/bin/node /home/inés/tvk/main.js %u');
  expect(lineOf('/my apps/node', '/100%/$x "a"\\main.js')).toBe(
    String.raw`"/my apps/node" "/100%%/\\$x \\"a\\"\\\\main.js" %u`,
  );
});

it('quotes the command for Windows', () => {
  const command = ['C:\\Program Files\\node.exe', 'C:\\tvk\\main.js'];
  expect(registryChanges('tavik-kv', command).at(-1)).toEqual([
    'HKCU\\Software\\Classes\\tavik-kv\\shell\\open\\command',
    '/ve',
    '/d',
    '"C:\\Program Files\\node.exe" "C:\\tvk\\main.js" "%1"',
  ]);
});
