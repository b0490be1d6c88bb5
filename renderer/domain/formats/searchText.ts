/** Letter case, accents and the form of an apostrophe do not matter in a search: "lukasz" finds "Łukasz". */
export function searchText(text: string): string {
  return text.toLowerCase().replace(/[^ -~\n]/g, plainLetter);
}

const plainLetters = new Map(
  Object.entries({ ł: 'l', ø: 'o', đ: 'd', ı: 'i', ß: 'ss', æ: 'ae', œ: 'oe', '’': "'", '‘': "'" }),
);

function plainLetter(letter: string): string {
  const known = plainLetters.get(letter);
  if (known !== undefined) return known;
  const plain = letter.normalize('NFD').replace(/\p{M}/gu, '');
  plainLetters.set(letter, plain);
  return plain;
}

/** For ordering what a search in small letters found: 2 for that very bib, 1 for a bib that begins with it. */
export function bibCloseness({ bib }: { bib?: string | null }, search: string): number {
  const text = bib?.toLowerCase() ?? '';
  return text === search ? 2 : text.startsWith(search) ? 1 : 0;
}
