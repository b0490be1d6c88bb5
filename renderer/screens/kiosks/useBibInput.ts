import { useState } from 'react';
import { lettersAndDigits } from '../../domain/rules/kioskBib';

const MAX_BIB_LENGTH = 10;

export type BibInput = ReturnType<typeof useBibInput>;

/** The bib typed at a kiosk, and the error to show. `key` is a translation key, and `bib` fills its placeholder. */
export function useBibInput() {
  const [bib, setBib] = useState('');
  const [error, setError] = useState<{ key: string; bib?: string } | null>(null);
  function type(text: string): void {
    setBib(lettersAndDigits(text).slice(0, MAX_BIB_LENGTH));
    setError(null);
  }
  return { bib, type, error, setError };
}
