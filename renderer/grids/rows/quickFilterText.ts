import type { GridFilterModel } from '../state/gridHandle';

/** Joins the words of the quick search into one string, for backends that search. */
export function getQuickFilterText(model: GridFilterModel | null | undefined): string {
  const words = Array.isArray(model?.quickFilterValues) ? model.quickFilterValues : [];
  return words
    .map((word) => String(word ?? ''))
    .join(' ')
    .replace(/\s+/g, ' ')
    .trim();
}
