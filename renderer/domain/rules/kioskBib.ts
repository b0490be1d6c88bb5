/** Removes everything except letters and digits, so that "A12" finds the bib "A-12". */
export const lettersAndDigits = (text: string): string => text.replace(/[^\p{L}\p{N}]/gu, '');

const plainBib = (text: string) =>
  lettersAndDigits(text)
    .toUpperCase()
    .replace(/^0+(?=.)/, '');

/**
 * Returns 2 if the bib is exactly what was typed, 1 if only its digits match, and 0 otherwise. Matching digits are
 * enough, because the kiosk's keypad has no letters.
 */
export function kioskBibCloseness(bib: string | null | undefined, typed: string): number {
  const sought = plainBib(typed);
  if (!bib || !sought) return 0;
  if (plainBib(bib) === sought) return 2;
  return plainBib(bib.replace(/\D/g, '')) === sought ? 1 : 0;
}

/** Returns the best matches first. */
export const withKioskBib = <Found extends { bib?: string | null }>(
  records: readonly Found[],
  typed: string,
): Found[] =>
  [2, 1].flatMap((closeness) => records.filter(({ bib }) => kioskBibCloseness(bib, typed) === closeness));
