/*
 * Tests the vault against a key store command that is really a shell script. Each test puts its
 * script into a new temporary folder at the front of PATH, and each vault from openVault starts
 * without a loaded key, as after a restart.
 */
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { systemKeyStore } from './systemKeyStore';
import { TextVault } from './TextVault';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tvk-vault-'));
});
afterEach(() => {
  rmSync(folder, { recursive: true });
  vi.unstubAllEnvs();
});

const openVault = () => new TextVault(systemKeyStore(join(folder, 'key-store'), 'linux'));

function installKeyStore(script: string) {
  const command = join(folder, 'secret-tool');
  writeFileSync(command, `#!/bin/sh\n${script}\n`);
  chmodSync(command, 0o755);
  vi.stubEnv('PATH', `${folder}${delimiter}${process.env.PATH}`);
}

/**
 * With "store", the script saves its standard input beside itself. Otherwise it prints the saved
 * text, or nothing before the first save.
 */
const WORKING = `
  if [ "$1" = store ]; then cat > "$(dirname "$0")/secret"; else cat "$(dirname "$0")/secret" 2>/dev/null; fi`;

// The scripts do not start on Windows.
describe.skipIf(process.platform === 'win32')('text vault', () => {
  it('decrypts a string after a restart', async () => {
    installKeyStore(WORKING);
    const sealed = await openVault().encrypt('refresh token');
    expect(sealed).not.toContain('refresh');
    expect(await openVault().decrypt(sealed!)).toBe('refresh token');
    // This text decodes to six bytes, too few for a nonce of 12 and a tag of 16.
    expect(await openVault().decrypt('nonsense')).toBeNull();
  });

  it('refuses to encrypt if the key cannot be stored', async () => {
    // The folder is still empty, so no command is found.
    vi.stubEnv('PATH', folder);
    expect(await openVault().encrypt('token')).toBeNull();
    vi.unstubAllEnvs();
    // This command reports success but saves nothing, so reading the key back fails.
    installKeyStore('exit 0');
    expect(await openVault().encrypt('token')).toBeNull();
  });

  it('keeps its key while the key store is locked', async () => {
    installKeyStore(WORKING);
    const sealed = await openVault().encrypt('token');
    const secret = readFileSync(join(folder, 'secret'), 'utf8');
    const vault = openVault();
    installKeyStore('echo locked >&2; exit 1');
    expect(await vault.decrypt(sealed!)).toBeNull();
    expect(await vault.encrypt('other')).toBeNull();
    installKeyStore(WORKING);
    expect(await vault.decrypt(sealed!)).toBe('token');
    // A failed read must not lead to a new key, which would make older texts unreadable.
    expect(readFileSync(join(folder, 'secret'), 'utf8')).toBe(secret);
  });
});
