let locale = 'en-GB';

/** The locale in which the page writes dates, times and numbers; the browser's own may be another. */
export const pageLocale = (): string => locale;

/** A number with so many decimals, behind the mark that the page's language writes. */
export function decimalText(value: number, decimals: number): string {
  const digits = { minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  return value.toLocaleString(locale, digits);
}

/** English dates begin with the day too, as dates are typed in every language. */
export function setPageLocale(language: string): void {
  locale = language.startsWith('en') ? 'en-GB' : language;
}
