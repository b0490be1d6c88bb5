/**
 * A name as the event writes its participants' texts: with single blanks, and in the letter case of the style.
 * Any style but "LOWERCASE", "UPPERCASE" and "NONE" capitalises each word.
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

/** Whether two texts are the same but for letter case and blanks. */
export const hasSameLetters = (one: unknown, other: unknown): boolean =>
  applyNameCase(one, 'LOWERCASE') === applyNameCase(other, 'LOWERCASE');

/** Takes the single blanks out of a text, but for those between two digits: "4 2K" is not "42K". */
export const withoutBlanks = (text: string): string => text.replace(/(?<!\d) | (?!\d)/g, '');

/** The same for all spellings of a group's label or an age group's code: "M 40" is "m40". */
export const labelKey = (label: unknown): string => withoutBlanks(applyNameCase(label, 'LOWERCASE'));

function capitalized(word: string): string {
  const [first = ''] = word;
  return inCapitals(first) + inSmallLetters(word.slice(first.length));
}

/** Georgian stays as it is: it is written without capitals, and hardly any font has those that Unicode gave it. */
export const inCapitals = (text: string): string =>
  text.replace(/\P{Script=Georgian}+/gu, (part) => part.toUpperCase());

/** The Turkish İ leaves its dot behind as a letter of its own, which would stand above the dot of the i. */
const inSmallLetters = (text: string): string => text.toLowerCase().replaceAll('i\u0307', 'i');
