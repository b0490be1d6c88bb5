import type { Texts } from './texts';
import { translationTable } from './translationTable';

const areas = Object.values(import.meta.glob<{ texts: Texts }>('./texts/*.ts', { eager: true })).map(
  ({ texts }) => texts,
);

/** The texts of the whole page. */
export const translationResources = {
  en: { translation: translationTable(areas, 'en') },
  es: { translation: translationTable(areas, 'es') },
  pt: { translation: translationTable(areas, 'pt') },
};
