/*
 * Supplies the texts for a locked screen and remembers in local storage which code unlocked it.
 * Reading checks only the form and age of a record, so the caller still has to compare the code
 * with the screen's current one.
 */
import { parseJsonObject } from '../../data/mutationResults';
import { isKioskScreenType } from '../../domain/contracts/screenOptions';

/**
 * The key type is `unknown` so that a null or undefined screen type can be looked up without a
 * check.
 */
const SCREEN_TYPE_TITLES = new Map<unknown, string>([
  ['last-arrivals', 'Last arrivals'],
  ['podiums', 'Podiums'],
  ['race-progress', 'Race progress'],
  ['checkpoint-info', 'Checkpoint info'],
  ['event-showcase', 'Event showcase'],
  ['bib-check', 'Bib check kiosk'],
  ['race-check', 'Race check kiosk'],
]);

export function resolveScreenTitle(
  screenType: string | null | undefined,
  screenToken: string | undefined,
): string {
  // An unknown type falls back to the token, so `finish-line` becomes "finish line". `||` also
  // replaces an empty token.
  return SCREEN_TYPE_TITLES.get(screenType) ?? (screenToken?.replaceAll('-', ' ') || 'screen');
}

export function describeScreenLock(screenType: string | null | undefined, title: string) {
  const kind = isKioskScreenType(screenType) ? 'kiosk' : 'screen';
  return {
    title: `${kind.toUpperCase()} LOCKED`,
    subtitle: `Enter the ${kind} access code to unlock ${title}.`,
    button: `Unlock ${kind}`,
  };
}

/**
 * 24 hours: 24 × 60 × 60 × 1000 ms.
 */
const SCREEN_UNLOCK_TTL_MS = 86_400_000;

interface ScreenUnlockRecord {
  accessCode: string;
  expiresAt: number;
}

// The lock also works if local storage is blocked. The screen then has to be unlocked after each reload.

export function screenUnlockKey(
  eventToken: string | undefined,
  screenToken: string | undefined,
): string | null {
  return eventToken && screenToken ? `screenUnlock:${eventToken}:${screenToken}` : null;
}

/** Returns the code that unlocked this screen within the last day. Deletes invalid and expired records. */
export function readScreenUnlock(key: string | null): string | null {
  const record = parseJsonObject<Partial<ScreenUnlockRecord>>(
    withStorage(key, (name) => localStorage.getItem(name)),
  );
  // A missing expiry becomes `NaN`, which fails the finite check below, so such a record is
  // deleted like an expired one.
  const { accessCode, expiresAt = NaN } = record ?? {};
  if (typeof accessCode === 'string' && Number.isFinite(expiresAt) && expiresAt > Date.now())
    return accessCode;
  forgetScreenUnlock(key);
  return null;
}

export function storeScreenUnlock(key: string | null, accessCode: string): void {
  const record: ScreenUnlockRecord = { accessCode, expiresAt: Date.now() + SCREEN_UNLOCK_TTL_MS };
  withStorage(key, (name) => localStorage.setItem(name, JSON.stringify(record)));
}

export function forgetScreenUnlock(key: string | null): void {
  withStorage(key, (name) => localStorage.removeItem(name));
}

function withStorage<Result>(key: string | null, work: (key: string) => Result): Result | null {
  try {
    // A null key skips the work. `localStorage` is touched only inside the callback, because
    // merely accessing it can throw when storage is blocked.
    return key ? work(key) : null;
  } catch {
    return null;
  }
}
