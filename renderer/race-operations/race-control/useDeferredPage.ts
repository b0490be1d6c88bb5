import { useDeferredValue } from 'react';
import type { ControlPage } from './raceControlProps';

/** Lets the cards and the operator's typing render before the grid. The grid is shown as loading until it has rows. */
export function useDeferredPage<Result>(page: ControlPage<Result>): ControlPage<Result> {
  const results = useDeferredValue(page.results);
  const isBehind = results.length === 0 && page.results.length > 0;
  return { ...page, results, loading: page.loading || isBehind };
}
