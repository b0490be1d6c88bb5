/**
 * Converts a text to the event's letter case, and repeated spaces to single ones. Every style except "LOWERCASE",
 * "UPPERCASE" and "NONE" capitalizes each word.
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

/** Whether two texts are the same apart from letter case and repeated spaces. */
export const hasSameLetters = (one: unknown, other: unknown): boolean =>
  applyNameCase(one, 'LOWERCASE') === applyNameCase(other, 'LOWERCASE');

/** Removes single spaces, but not between two digits, because "4 2K" is not "42K". */
export const withoutSpaces = (text: string): string => text.replace(/(?<!\d) | (?!\d)/g, '');

/** Returns the same key for every spelling of a group's label or an age group's code: "M 40" becomes "m40". */
export const labelKey = (label: unknown): string => withoutSpaces(applyNameCase(label, 'LOWERCASE'));

function capitalized(word: string): string {
  const [first = ''] = word;
  return inCapitals(first) + inSmallLetters(word.slice(first.length));
}

/**
 * Leaves Georgian text unchanged. It is written without capitals, and hardly any font contains the ones that Unicode
 * defines.
 */
export const inCapitals = (text: string): string =>
  text.replace(/\P{Script=Georgian}+/gu, (part) => part.toUpperCase());

/** The lower case of the Turkish İ is an i and an extra dot character, which would be displayed as a second dot. */
const inSmallLetters = (text: string): string => text.toLowerCase().replaceAll('i\u0307', 'i');
