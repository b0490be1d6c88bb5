import { useDeferredValue } from 'react';
import type { ControlPage } from './raceControlProps';

/**
 * Renders the grid after the cards and the operator's typing, because the grid is slow. Until it has rows, the grid is
 * shown as loading.
 */
export function useDeferredPage<Result>(page: ControlPage<Result>): ControlPage<Result> {
  const results = useDeferredValue(page.results);
  const isBehind = results.length === 0 && page.results.length > 0;
  return { ...page, results, loading: page.loading || isBehind };
}
