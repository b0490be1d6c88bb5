/** Removes everything except letters and digits, so that "A12" finds the bib "A-12". */
export const lettersAndDigits = (text: string): string => text.replace(/[^\p{L}\p{N}]/gu, '');

const asTyped = (bib: string) => lettersAndDigits(bib).toUpperCase();
const withoutZeros = (bib: string) => asTyped(bib).replace(/^0+(?=.)/, '');

/**
 * Returns 3 if the bib is exactly what was typed, 2 if only its leading zeros differ, 1 if only its digits match, and 0
 * otherwise. Matching digits are enough, because the kiosk's keypad has no letters.
 */
export function kioskBibCloseness(bib: string | null | undefined, typed: string): number {
  const sought = withoutZeros(typed);
  if (!bib || !sought) return 0;
  if (asTyped(bib) === asTyped(typed)) return 3;
  if (withoutZeros(bib) === sought) return 2;
  return withoutZeros(bib.replace(/\D/g, '')) === sought ? 1 : 0;
}

/** Returns the best matches first. */
export const withKioskBib = <Found extends { bib?: string | null }>(
  records: readonly Found[],
  typed: string,
): Found[] =>
  [3, 2, 1].flatMap((closeness) => records.filter(({ bib }) => kioskBibCloseness(bib, typed) === closeness));
