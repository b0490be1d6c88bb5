import type { InstallerPlatform } from '../../../settings/settings';

interface BrowserFacts {
  platform?: string;
  userAgent?: string;
  /** Only some browsers tell it. */
  userAgentData?: { platform?: string };
}

/** The desktop installer that fits the computer best; a browser on a Mac tells its processor only by hints. */
export function detectInstallerPlatform(browser: BrowserFacts = navigator): InstallerPlatform {
  const platform = (browser.platform ?? '').toLowerCase();
  const userAgent = (browser.userAgent ?? '').toLowerCase();
  const hint = (browser.userAgentData?.platform ?? '').toLowerCase();

  if (platform.includes('win') || userAgent.includes('windows')) return 'win';
  if (!platform.includes('mac') && !userAgent.includes('mac os')) return 'win';
  const isArm = userAgent.includes('arm64') || userAgent.includes('aarch64') || hint.includes('mac');
  return isArm ? 'mac-arm64' : 'mac-x64';
}
