import type { Language, Texts } from './texts';
import { translationTable } from './translationTable';

const areasOfFrame = import.meta.glob<{ texts: Texts }>('./texts/frame/*.ts', { eager: true });
const areasOfScreens = import.meta.glob<{ texts: Texts }>('./texts/*.ts');

export type TranslationResources = Record<Language, { translation: Record<string, string> }>;

/** The texts of start, home screen and workspace, which are needed at once. */
export const translationResources = resourcesOf(Object.values(areasOfFrame));

/** The texts of everything that is loaded when it is first opened. */
export async function loadTranslationResources(): Promise<TranslationResources> {
  return resourcesOf(await Promise.all(Object.values(areasOfScreens).map((load) => load())));
}

function resourcesOf(areas: { texts: Texts }[]): TranslationResources {
  const texts = areas.map((area) => area.texts);
  return {
    en: { translation: translationTable(texts, 'en') },
    es: { translation: translationTable(texts, 'es') },
    pt: { translation: translationTable(texts, 'pt') },
  };
}
