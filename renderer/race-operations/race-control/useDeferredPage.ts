import { useDeferredValue } from 'react';
import type { ControlPage } from './raceControlProps';

/** The cards and the operator's typing go before the grid, which is loading until it has its first rows. */
export function useDeferredPage<Result>(page: ControlPage<Result>): ControlPage<Result> {
  const results = useDeferredValue(page.results);
  const isBehind = results.length === 0 && page.results.length > 0;
  return { ...page, results, loading: page.loading || isBehind };
}
