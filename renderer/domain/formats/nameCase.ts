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
      return collapsed.toLowerCase();
    case 'UPPERCASE':
      return collapsed.toUpperCase();
    case 'NONE':
      return collapsed;
    default:
      return collapsed.split(' ').map(capitalized).join(' ');
  }
}

function capitalized(word: string): string {
  const [first = ''] = word;
  return first.toUpperCase() + word.slice(first.length).toLowerCase();
}
