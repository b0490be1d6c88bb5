import { useState } from 'react';
import { lettersAndDigits } from '../../domain/rules/kioskBib';

const MAX_BIB_LENGTH = 10;

export type BibInput = ReturnType<typeof useBibInput>;

/** The `key` of the error is a translation key that may contain a placeholder for the bib. */
export function useBibInput() {
  const [bib, setBib] = useState('');
  const [isSearched, setIsSearched] = useState(false);
  const [error, setError] = useState<{ key: string; bib?: string } | null>(null);
  function type(text: string): void {
    setBib(lettersAndDigits(text).slice(0, MAX_BIB_LENGTH));
    setIsSearched(false);
    setError(null);
  }
  return { bib, type, isSearched, setIsSearched, error, setError };
}
