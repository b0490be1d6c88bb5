import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { mustRun, run } from './runCommand';

/** Both functions reject if the key store is unavailable. */
export interface KeyStore {
  read(): Promise<string | null>;
  write(secret: string): Promise<void>;
}

const NOT_IN_KEYCHAIN = 44;

/** `file` is for Windows, which can encrypt a secret but does not store it. */
export function systemKeyStore(file: string, platform = process.platform): KeyStore {
  if (platform === 'win32') return windowsStore(file);
  return platform === 'darwin' ? keychain : secretService;
}

const secretService: KeyStore = {
  async read() {
    const { code, output, errorOutput } = await run(['secret-tool', 'lookup', 'application', 'tvk']);
    if (code === 0) return output;
    if (errorOutput) throw new Error(errorOutput);
    return null;
  },
  async write(secret) {
    await mustRun(['secret-tool', 'store', '--label=TVK', 'application', 'tvk'], secret);
  },
};

const keychain: KeyStore = {
  async read() {
    const result = await run(['security', 'find-generic-password', '-a', 'tvk', '-s', 'TVK', '-w']);
    if (result.code === NOT_IN_KEYCHAIN) return null;
    if (result.code !== 0) throw new Error(result.errorOutput);
    return result.output.trim();
  },
  async write(secret) {
    // Sent as input, because other programs can read the arguments of a command.
    await mustRun(['security', '-i'], `add-generic-password -a tvk -s TVK -w ${secret}\n`);
  },
};

function windowsStore(file: string): KeyStore {
  const convert = (method: 'Protect' | 'Unprotect', input: string) =>
    mustRun(
      [
        'powershell',
        '-NoProfile',
        '-NonInteractive',
        '-Command',
        'Add-Type -AssemblyName System.Security; $bytes = [Convert]::FromBase64String([Console]::In.ReadToEnd()); ' +
          `[Convert]::ToBase64String([Security.Cryptography.ProtectedData]::${method}($bytes, $null, 'CurrentUser'))`,
      ],
      input,
    );
  return {
    async read() {
      if (!existsSync(file)) return null;
      const text = await convert('Unprotect', readFileSync(file, 'utf8'));
      return Buffer.from(text, 'base64').toString('utf8');
    },
    async write(secret) {
      const protectedSecret = await convert('Protect', Buffer.from(secret).toString('base64'));
      writeFileSync(file, protectedSecret, { flush: true });
    },
  };
}
