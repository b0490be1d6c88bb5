import type { GridFilterModel } from '../state/gridHandle';

export function getQuickFilterText(model: GridFilterModel | null | undefined): string {
  const words = Array.isArray(model?.quickFilterValues) ? model.quickFilterValues : [];
  return words
    .map((word) => String(word ?? ''))
    .join(' ')
    .replace(/\s+/g, ' ')
    .trim();
}
