/*
 * Checks which installer a browser's self-description leads to, with 'win' expected for Linux and
 * for no facts at all.
 */
import { expect, it } from 'vitest';
import { detectInstallerPlatform } from './detectInstallerPlatform';

/**
 * Names an Intel processor, yet adding the 'macOS' hint must change the result from 'mac-x64' to
 * 'mac-arm64'.
 */
const MAC = { platform: 'MacIntel', userAgent: 'Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15_7)' };

it.each([
  [{ platform: 'Win32' }, 'win'],
  [{ ...MAC, userAgentData: { platform: 'macOS' } }, 'mac-arm64'],
  [MAC, 'mac-x64'],
  [{ userAgent: 'Mozilla/5.0 (Macintosh; ARM64 Mac OS X 14_0)' }, 'mac-arm64'],
  [{ platform: 'Linux x86_64' }, 'win'],
  [{}, 'win'],
])('chooses the installer for the browser %o: %s', (browser, installer) => {
  expect(detectInstallerPlatform(browser)).toBe(installer);
});
