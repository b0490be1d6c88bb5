import { useState } from 'react';
import { bibDigits } from './kioskModel';

export type BibInput = ReturnType<typeof useBibInput>;

/** What is typed at a kiosk, and its complaint: a translation key, which may name the bib that was searched. */
export function useBibInput() {
  const [bib, setBib] = useState('');
  const [error, setError] = useState<{ key: string; bib?: string } | null>(null);
  function type(text: string): void {
    setBib(bibDigits(text));
    setError(null);
  }
  return { bib, type, error, setError };
}
