import { claimText } from './jwt';

/** The account that this page is signed in with. After a restart, its provider restores the session. */
export interface AuthSelection {
  provider: 'password' | 'google' | 'signed-out';
  /** The `sub` claim of the ID token from the sign-in. */
  subject?: string;
  /** The user-pool user name of a password account. */
  username?: string;
}

const KEY = 'tavikKvAuthSessionSelection';
const SIGNED_OUT: AuthSelection = { provider: 'signed-out' };

/** Null if nobody has ever signed in or out here. An unreadable selection counts as signed out. */
export function readAuthSelection(): AuthSelection | null {
  const text = localStorage.getItem(KEY);
  if (text === null) return null;
  try {
    const selection = JSON.parse(text) as AuthSelection | null;
    const isKnown = ['password', 'google', 'signed-out'].includes(selection?.provider ?? '');
    return isKnown ? selection : SIGNED_OUT;
  } catch {
    return SIGNED_OUT;
  }
}

export function isAccountSelected(): boolean {
  const selection = readAuthSelection();
  return selection !== null && selection.provider !== 'signed-out';
}

export function storeAuthSelection(selection: AuthSelection): void {
  localStorage.setItem(KEY, JSON.stringify(selection));
}

export function isSelectedAccount(selection: AuthSelection | null, idToken: string): boolean {
  return !selection?.subject || selection.subject === claimText(idToken, 'sub');
}
