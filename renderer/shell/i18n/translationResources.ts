import type { Language, Texts } from './texts';

const areas = import.meta.glob<{ texts: Texts }>('./texts/*.ts', { eager: true });

function table(language: Language): Record<string, string> {
  const result: Record<string, string> = {};
  for (const { texts } of Object.values(areas)) {
    for (const [key, text] of Object.entries(texts)) result[key] = text[language] ?? key;
  }
  return result;
}

/** One flat table of texts for each language of the page. */
export const translationResources = {
  en: { translation: table('en') },
  es: { translation: table('es') },
  pt: { translation: table('pt') },
};
