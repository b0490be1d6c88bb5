import type { Locale } from 'date-fns';
import { enGB } from 'date-fns/locale/en-GB';
import { es } from 'date-fns/locale/es';
import { pt } from 'date-fns/locale/pt';

/** How dates read in the page's language. */
export function dateLocale(language: string): Locale {
  if (language.startsWith('es')) return es;
  return language.startsWith('pt') ? pt : enGB;
}
