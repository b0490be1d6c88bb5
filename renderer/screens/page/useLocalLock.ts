import { useEffect, useState } from 'react';
import type { EventScreen } from '../../domain/generated/records';
import { forgetScreenUnlock, readScreenUnlock, storeScreenUnlock } from './screenLock';

/** The page itself checks the access code, so the lock hides the screen but does not protect its data. */
export function useLocalLock(key: string | null, screen: EventScreen | undefined) {
  /** Null until the screen's record is loaded, and empty if the screen has no code. */
  const code = screen ? (screen.access_code ?? '') : null;
  const [unlockedWith, setUnlockedWith] = useState<string | null>(null);
  const [error, setError] = useState('');

  useEffect(() => {
    if (code === null || unlockedWith === code) return;
    const isRemembered = readScreenUnlock(key) === code;
    if (!isRemembered) forgetScreenUnlock(key);
    setUnlockedWith(isRemembered ? code : null);
  }, [key, code, unlockedWith]);

  function submit(typed: string): void {
    if (code && typed !== code) return setError('Invalid access code');
    if (!code && typed.length < 4) return setError('Password required');
    setUnlockedWith(code ?? '');
    setError('');
    // A code that was entered before the record is loaded must not replace a remembered code.
    if (code !== null || readScreenUnlock(key) === null) storeScreenUnlock(key, code ?? '');
  }

  const isLocked = unlockedWith === null || (code !== null && unlockedWith !== code);
  return { isLocked, error, submit, clearError: () => setError('') };
}
