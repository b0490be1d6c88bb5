let locale = 'en-GB';

/** The locale in which the page writes dates, times and numbers; the browser's own may be another. */
export const pageLocale = (): string => locale;

/** English dates begin with the day too, as dates are typed in every language. */
export function setPageLocale(language: string): void {
  locale = language.startsWith('en') ? 'en-GB' : language;
}
