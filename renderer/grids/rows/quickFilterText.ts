import type { GridFilterModel } from '../state/gridHandle';

/** The words of the quick search as one text, for a backend that searches. */
export function getQuickFilterText(model: GridFilterModel | null | undefined): string {
  const words = Array.isArray(model?.quickFilterValues) ? model.quickFilterValues : [];
  return words
    .map((word) => String(word ?? ''))
    .join(' ')
    .replace(/\s+/g, ' ')
    .trim();
}
