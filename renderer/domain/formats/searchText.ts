/** Ignores letter case, accents and apostrophes: "lukasz" finds "Łukasz", and "obrien" finds "O'Brien". */
export function searchText(text: string): string {
  return text.toLowerCase().replace(/['`]|[^ -~\n]/g, plainLetter);
}

const plainLetters = new Map(
  Object.entries({
    ł: 'l',
    ø: 'o',
    đ: 'd',
    ı: 'i',
    ß: 'ss',
    æ: 'ae',
    œ: 'oe',
    "'": '',
    '`': '',
    '´': '',
    '’': '',
    '‘': '',
  }),
);

function plainLetter(letter: string): string {
  const known = plainLetters.get(letter);
  if (known !== undefined) return known;
  const plain = letter.normalize('NFD').replace(/\p{M}/gu, '');
  plainLetters.set(letter, plain);
  return plain;
}

/** Returns 2 if the bib is exactly the search text, 1 if the bib begins with it, and 0 otherwise. */
export function bibCloseness({ bib }: { bib?: string | null }, search: string | null | undefined): number {
  const sought = search?.trim().toLowerCase();
  if (!sought || !bib) return 0;
  const text = bib.toLowerCase();
  return text === sought ? 2 : Number(text.startsWith(sought));
}
