import { useEffect, useState } from 'react';
import type { EventScreen } from '../../domain/generated/records';
import { forgetScreenUnlock, readScreenUnlock, storeScreenUnlock } from './screenLock';

/** The lock of a screen on the race's network. The page itself compares the code: a curtain, not a secret. */
export function useLocalLock(key: string | null, screen: EventScreen | undefined) {
  /** Null while no record is known; empty for a screen without a code. */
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
    // A guess before the record is known must not replace a remembered unlock.
    if (code !== null || readScreenUnlock(key) === null) storeScreenUnlock(key, code ?? '');
  }

  const isLocked = unlockedWith === null || (code !== null && unlockedWith !== code);
  return { isLocked, error, submit, clearError: () => setError('') };
}
