import type { InstallerPlatform } from '../../../settings/settings';

interface BrowserFacts {
  platform?: string;
  userAgent?: string;
  /** Undefined in browsers that do not support it. */
  userAgentData?: { platform?: string };
}

/** Returns the most likely platform. On a Mac, the browser gives only hints about the processor. */
export function detectInstallerPlatform(browser: BrowserFacts = navigator): InstallerPlatform {
  const platform = (browser.platform ?? '').toLowerCase();
  const userAgent = (browser.userAgent ?? '').toLowerCase();
  const hint = (browser.userAgentData?.platform ?? '').toLowerCase();

  if (platform.includes('win') || userAgent.includes('windows')) return 'win';
  if (!platform.includes('mac') && !userAgent.includes('mac os')) return 'win';
  const isArm = userAgent.includes('arm64') || userAgent.includes('aarch64') || hint.includes('mac');
  return isArm ? 'mac-arm64' : 'mac-x64';
}
