/**
 * Also replaces repeated spaces with a single space. Every style except "LOWERCASE", "UPPERCASE" and "NONE" capitalizes
 * each word.
 */
export function applyNameCase(text: unknown, style: string | null = 'CAPITALIZE'): string {
  const collapsed = String(text ?? '')
    .trim()
    .replace(/\s+/g, ' ');
  switch ((style ?? '').trim().toUpperCase()) {
    case 'LOWERCASE':
      return inSmallLetters(collapsed);
    case 'UPPERCASE':
      return inCapitals(collapsed);
    case 'NONE':
      return collapsed;
    default:
      return collapsed.split(' ').map(capitalized).join(' ');
  }
}

export const hasSameLetters = (one: unknown, other: unknown): boolean =>
  applyNameCase(one, 'LOWERCASE') === applyNameCase(other, 'LOWERCASE');

/** Removes single spaces, except between two digits, because "4 2K" does not mean "42K". */
export const withoutSpaces = (text: string): string => text.replace(/(?<!\d) | (?!\d)/g, '');

/** Group labels and age group codes are compared by this key: "M 40" becomes "m40". */
export const labelKey = (label: unknown): string => withoutSpaces(applyNameCase(label, 'LOWERCASE'));

function capitalized(word: string): string {
  const [first = ''] = word;
  return inCapitals(first) + inSmallLetters(word.slice(first.length));
}

/**
 * Leaves Georgian text unchanged, because it is written without capitals. Unicode defines Georgian capitals, but hardly
 * any font contains them.
 */
export const inCapitals = (text: string): string =>
  text.replace(/\P{Script=Georgian}+/gu, (part) => part.toUpperCase());

/** In lower case, the Turkish İ becomes an i and an extra dot character, which would appear as a second dot. */
const inSmallLetters = (text: string): string => text.toLowerCase().replaceAll('i\u0307', 'i');
