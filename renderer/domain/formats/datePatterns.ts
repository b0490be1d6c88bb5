import { dayMillis } from './calendar';

/*
 * Parses the dates and times in imported files, using patterns such as "dd/MM/yyyy" and "HH:mm:ss.SSS". It only
 * rearranges the digits, which is fast and does not depend on the computer's time zone.
 */

const FIELD = /yyyy|MM|dd|HH|mm|ss|SSS/g;

function expressionOf(pattern: string): RegExp {
  // If the pattern contains separators, a leading zero may be missing in the text.
  const twoDigits = /[^a-z]/i.test(pattern) ? '{1,2}' : '{2}';
  const counts: Record<string, string> = { yyyy: '{4}', SSS: pattern.includes('.SSS') ? '{1,3}' : '{3}' };
  const fields = pattern
    .replaceAll('.', '\\.')
    .replace(FIELD, (field) => `(?<${field}>\\d${counts[field] ?? twoDigits})`);
  return new RegExp(`^${fields}$`);
}

const two = (digits: string) => (digits.length === 2 ? digits : `0${digits}`);

/** Returns a function that converts dates to "YYYY-MM-DD", and invalid dates to null. */
export function dateReader(pattern: string): (text: string) => string | null {
  const expression = expressionOf(pattern);
  return (text) => {
    const { yyyy, MM = '', dd = '' } = expression.exec(text.trim())?.groups ?? {};
    if (!yyyy || dayMillis(Number(yyyy), Number(MM), Number(dd)) === null) return null;
    return `${yyyy}-${two(MM)}-${two(dd)}`;
  };
}

/** Returns a function that converts times of day to "HH:mm:ss.SSS", and invalid times to null. */
export function timeReader(pattern: string): (text: string) => string | null {
  const expression = expressionOf(pattern);
  return (text) => {
    const { HH, mm = '', ss = '', SSS = '' } = expression.exec(text.trim())?.groups ?? {};
    if (!HH || Number(HH) > 23 || Number(mm) > 59 || Number(ss) > 59) return null;
    return `${two(HH)}:${two(mm)}:${two(ss)}.${SSS.padEnd(3, '0')}`;
  };
}
