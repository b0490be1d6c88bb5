/** Does not verify the signature. Returns null if the string is not a token. */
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

/** Never goes back while the page is open. Otherwise, a token could seem valid for too long. */
const now = () => Math.max(Date.now(), performance.timeOrigin + performance.now());

const CLOCK_KEY = 'tavikKvUserPoolClock';

/** Stores how far the user pool's clock is ahead of this computer's clock. Needs a newly signed token. */
export function storePoolClockOffset(newToken: string): void {
  const signedAt = readClaims(newToken)?.iat;
  if (typeof signedAt === 'number') localStorage.setItem(CLOCK_KEY, String(signedAt * 1000 - now()));
}

const poolTime = () => now() + (Number(localStorage.getItem(CLOCK_KEY)) || 0);

/** Whether a token is valid for more than another 90 seconds. */
export function isFreshToken(token: string): boolean {
  const expiry = readClaims(token)?.exp;
  return typeof expiry === 'number' && expiry - Math.floor(poolTime() / 1000) > 90;
}
