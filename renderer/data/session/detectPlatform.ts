/**
 * Searches the lowercased user agent for platform keywords and returns null if none occurs.
 */
export type Platform = 'windows' | 'macos' | 'android' | 'ios' | 'linux';

/**
 * The first match wins: Android precedes Linux because its user agents also contain "Linux".
 */
const KEYWORDS: [Platform, string[]][] = [
  ['windows', ['windows']],
  ['macos', ['mac os x', 'macintosh', 'macos']],
  ['android', ['android']],
  ['ios', ['iphone', 'ipad']],
  ['linux', ['linux']],
];

export function detectPlatform(userAgent = globalThis.navigator?.userAgent ?? ''): Platform | null {
  const text = userAgent.toLowerCase();
  return KEYWORDS.find(([, keywords]) => keywords.some((keyword) => text.includes(keyword)))?.[0] ?? null;
}
