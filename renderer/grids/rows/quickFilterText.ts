import type { GridFilterModel } from '../gridHandle';
import { plainText } from './columnValue';

/** The words of the quick search as one text, for a backend that searches. */
export function getQuickFilterText(model: GridFilterModel | null | undefined): string {
  const words = Array.isArray(model?.quickFilterValues) ? model.quickFilterValues : [];
  return words
    .map((word) => String(word ?? ''))
    .join(' ')
    .replace(/\s+/g, ' ')
    .trim();
}

/** The same, or else the values of the column filters: the backend knows only one search. */
export function filterModelSearchText(model: GridFilterModel): string {
  const quickFilterValues = model.items.map(({ value }) => plainText(value));
  return getQuickFilterText(model) || getQuickFilterText({ items: [], quickFilterValues });
}
