export type Platform = 'windows' | 'macos' | 'android' | 'ios' | 'linux';

const SIGNS: [Platform, string[]][] = [
  ['windows', ['windows']],
  ['macos', ['mac os x', 'macintosh', 'macos']],
  ['android', ['android']],
  ['ios', ['iphone', 'ipad']],
  ['linux', ['linux']],
];

/** The operating system that the browser names; null when it names none that we know. */
export function detectPlatform(userAgent = globalThis.navigator?.userAgent ?? ''): Platform | null {
  const text = userAgent.toLowerCase();
  return SIGNS.find(([, signs]) => signs.some((sign) => text.includes(sign)))?.[0] ?? null;
}
