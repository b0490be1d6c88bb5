import { useState } from 'react';
import { lettersAndDigits } from '../../domain/rules/kioskBib';

const MAX_BIB_LENGTH = 10;

export type BibInput = ReturnType<typeof useBibInput>;

/** The typed bib, and the error to show. The error's `key` is a translation key with a placeholder for `bib`. */
export function useBibInput() {
  const [bib, setBib] = useState('');
  const [error, setError] = useState<{ key: string; bib?: string } | null>(null);
  function type(text: string): void {
    setBib(lettersAndDigits(text).slice(0, MAX_BIB_LENGTH));
    setError(null);
  }
  return { bib, type, error, setError };
}
