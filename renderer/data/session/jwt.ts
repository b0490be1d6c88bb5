/** The claims of a token, unchecked: whoever receives the token judges it. Null for what is no token. */
export function readClaims(token: string): Record<string, unknown> | null {
  try {
    const payload = token.split('.')[1]!.replace(/-/g, '+').replace(/_/g, '/');
    const bytes = Uint8Array.from(atob(payload), (character) => character.charCodeAt(0));
    const claims: unknown = JSON.parse(new TextDecoder().decode(bytes));
    return typeof claims === 'object' ? (claims as Record<string, unknown> | null) : null;
  } catch {
    return null;
  }
}

export function claimText(token: string, claim: string): string {
  const value = readClaims(token)?.[claim];
  return typeof value === 'string' ? value : '';
}

/** This computer's clock, but never set back while the page is open: no token lives longer by that. */
const now = () => Math.max(Date.now(), performance.timeOrigin + performance.now());

const CLOCK_KEY = 'tavikKvUserPoolClock';

/** Call it with a token that has just been signed: its life is counted from now, however wrong this computer's clock is. */
export function learnPoolClock(newToken: string): void {
  const signedAt = readClaims(newToken)?.iat;
  if (typeof signedAt === 'number') localStorage.setItem(CLOCK_KEY, String(signedAt * 1000 - now()));
}

const poolTime = () => now() + (Number(localStorage.getItem(CLOCK_KEY)) || 0);

/** Whether a token is good for more than the next minute and a half. */
export function isFreshToken(token: string): boolean {
  const expiry = readClaims(token)?.exp;
  return typeof expiry === 'number' && expiry - Math.floor(poolTime() / 1000) > 90;
}
