import type { Language, Texts } from './texts';
import { translationTable } from './translationTable';

const frameAreas = import.meta.glob<{ texts: Texts }>('./texts/frame/*.ts', { eager: true });
const screenAreas = import.meta.glob<{ texts: Texts }>('./texts/*.ts');

export type TranslationResources = Record<Language, { translation: Record<string, string> }>;

/** The texts of the first screens, the home page and the workspace. */
export const translationResources = resourcesOf(Object.values(frameAreas));

export async function loadTranslationResources(): Promise<TranslationResources> {
  return resourcesOf(await Promise.all(Object.values(screenAreas).map((load) => load())));
}

function resourcesOf(areas: { texts: Texts }[]): TranslationResources {
  const texts = areas.map((area) => area.texts);
  return {
    en: { translation: translationTable(texts, 'en') },
    es: { translation: translationTable(texts, 'es') },
    pt: { translation: translationTable(texts, 'pt') },
  };
}
