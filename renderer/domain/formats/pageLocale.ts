let locale = 'en-GB';

/** The locale of dates, times and numbers on the page. The browser's locale may be different. */
export const pageLocale = (): string => locale;

/** Like `toFixed`, but with the decimal separator of the page's language. */
export function decimalText(value: number, decimals: number): string {
  return value.toLocaleString(locale, {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping: false,
  });
}

/**
 * English uses the British date format, because typed dates begin with the day in every language. Times always use the
 * 24-hour clock. Languages without translations use the English formats.
 */
export function setPageLocale(language: string): void {
  const written = /^(es|pt)/.test(language) ? language : 'en-GB';
  locale = `${written}-u-hc-h23`;
}
