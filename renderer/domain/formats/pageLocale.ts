let locale = 'en-GB';

/** The locale in which the page writes dates, times and numbers; the browser's own may be another. */
export const pageLocale = (): string => locale;

/** As `toFixed`, with the decimal mark of the page's language. */
export function decimalText(value: number, decimals: number): string {
  return value.toLocaleString(locale, {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping: false,
  });
}

/**
 * English dates begin with the day too, as dates are typed in every language, and every time of day has 24 hours. A
 * language without texts reads the English ones, and gets their dates and numbers.
 */
export function setPageLocale(language: string): void {
  const written = /^(es|pt)/.test(language) ? language : 'en-GB';
  locale = `${written}-u-hc-h23`;
}
