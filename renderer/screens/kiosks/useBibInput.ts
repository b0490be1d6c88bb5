import { useState } from 'react';
import { lettersAndDigits } from '../../domain/rules/kioskBib';

const LONGEST_BIB = 10;

export type BibInput = ReturnType<typeof useBibInput>;

/** What is typed at a kiosk, and its complaint: a translation key, which may name the bib that was searched. */
export function useBibInput() {
  const [bib, setBib] = useState('');
  const [error, setError] = useState<{ key: string; bib?: string } | null>(null);
  function type(text: string): void {
    setBib(lettersAndDigits(text).slice(0, LONGEST_BIB));
    setError(null);
  }
  return { bib, type, error, setError };
}
