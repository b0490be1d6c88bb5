import type { Language, Texts } from './texts';
import { translationTable } from './translationTable';

type Areas = Record<string, { texts: Texts }>;

const firstAreas: Areas = import.meta.glob(
  [
    './texts/common.ts',
    './texts/accounts.ts',
    './texts/home.ts',
    './texts/workspace.ts',
    './texts/header.ts',
    './texts/publication.ts',
    './texts/footer.ts',
    './texts/sync.ts',
    './texts/exit.ts',
  ],
  { eager: true },
);
const areasOfScreens = import.meta.glob<{ texts: Texts }>('./texts/*.ts');

export type TranslationResources = Record<Language, { translation: Record<string, string> }>;

/** The texts of the page's frame, which the first screen needs at once. */
export const translationResources = resourcesOf(Object.values(firstAreas));

/** The texts of the whole page. */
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
