import { claimText } from './jwt';

/** Which account this page is signed in with; it decides after a restart who restores the session. */
export interface AuthSelection {
  provider: 'password' | 'google' | 'signed-out';
  /** The `sub` claim of the ID token with which it was made. */
  subject?: string;
  /** The user-pool user name of a password account. */
  username?: string;
}

const KEY = 'tavikKvAuthSessionSelection';
const SIGNED_OUT: AuthSelection = { provider: 'signed-out' };

/** Null when nobody ever signed in or out here; whatever cannot be read counts as signed out. */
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

/** Somebody is signed in here, as far as this page knows without asking. */
export function isAccountSelected(): boolean {
  const selection = readAuthSelection();
  return selection !== null && selection.provider !== 'signed-out';
}

export function storeAuthSelection(selection: AuthSelection): void {
  localStorage.setItem(KEY, JSON.stringify(selection));
}

/** Whether a token belongs to the selected account. */
export function isSelectedAccount(selection: AuthSelection | null, idToken: string): boolean {
  return !selection?.subject || selection.subject === claimText(idToken, 'sub');
}
