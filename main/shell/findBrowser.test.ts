/*
 * Checks which browser is chosen and where its files go, using small scripts that are never run:
 * their text and their execute permission are what counts.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { browserFolder, findBrowser } from './findBrowser';

const programs = mkdtempSync(join(tmpdir(), 'tvk-programs-'));
afterEach(() => rmSync(programs, { recursive: true, force: true }));

it('prefers a browser that is not installed as a snap', () => {
  const install = (name: string, script: string) => {
    const program = join(programs, name);
    writeFileSync(program, `#!/bin/sh\nexec ${script} "$@"\n`, { mode: 0o755 });
    return program;
  };
  const snap = install('chromium', '/snap/bin/chromium');
  const chrome = install('google-chrome', '/opt/google/chrome/chrome');
  // The search tries "chromium" before "google-chrome", so this result proves that the snap was
  // passed over rather than merely found later.
  expect(findBrowser({ PATH: programs }, 'linux')).toBe(chrome);

  const userData = join(programs, '.config', 'TVK');
  expect(browserFolder(chrome, userData)).toBe(join(userData, 'browser'));
  expect(browserFolder(snap, userData)).toMatch(/snap.chromium.common.TVK$/);
});
