import type { AccountProfilePreparation } from '../../../main/bridge/records';
import { errorMessage } from '../../domain/formats/errorMessage';
import { desktopBridge } from '../desktopBridge';
import { isDesktopApp } from '../runMode';
import { detectPlatform } from './detectPlatform';

export function normalizeEmail(value: unknown): string {
  return String(value ?? '')
    .trim()
    .toLowerCase();
}

function getAccessChannel(): 'app' | 'web' {
  return isDesktopApp ? 'app' : 'web';
}

export function loginMetadata(appVersion?: string) {
  return { product: 'tvk', ...accessOrigin(appVersion) };
}

/** Sent when an event is created or opened. */
export function accessMetadata(appVersion?: string) {
  return { at: new Date().toISOString(), ...accessOrigin(appVersion) };
}

function accessOrigin(appVersion?: string) {
  return { channel: getAccessChannel(), platform: detectPlatform(), app_version: appVersion || null };
}

/** Does nothing if the analytics tag is not loaded. */
export function trackAnalyticsEvent(name: string, parameters: Record<string, unknown> = {}): void {
  globalThis.gtag?.('event', name, { product: 'korvel', channel: getAccessChannel(), ...parameters });
}

/** Lets the desktop application open the data of the new account. Returns null in a web browser. */
export async function prepareNativeAccountProfile(
  idToken: string,
): Promise<AccountProfilePreparation | null> {
  if (!isDesktopApp) return null;
  if (!desktopBridge?.prepareAccountProfile || !desktopBridge.commitAccountProfile) {
    throw new Error('ACCOUNT_PROFILE_UNAVAILABLE');
  }
  return desktopBridge.prepareAccountProfile(idToken);
}

/** Returns true if the application is about to restart with the account's data. */
export async function commitNativeAccountProfile(
  preparation: AccountProfilePreparation | null,
): Promise<boolean> {
  if (preparation?.state !== 'restart-required') return false;
  const isRestarting = await desktopBridge?.commitAccountProfile(preparation.transitionId);
  if (!isRestarting) throw new Error('ACCOUNT_PROFILE_CLOSE_FAILED');
  return true;
}

const PROFILE_ERRORS = ['IDENTITY_REVIEW_REQUIRED', 'RELEASE_PROFILE_', 'STAGE_PROFILE_', 'ACCOUNT_PROFILE_'];

export function isAccountProfileError(error: unknown): boolean {
  const text = errorMessage(error);
  return PROFILE_ERRORS.some((code) => text.includes(code));
}
