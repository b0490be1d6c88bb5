import { useDeferredValue } from 'react';
import type { ControlPage } from './raceControlProps';

/** The grid is slow, so it renders after the cards and the operator's typing. */
export function useDeferredPage<Result>(page: ControlPage<Result>): ControlPage<Result> {
  const results = useDeferredValue(page.results);
  const isBehind = results.length === 0 && page.results.length > 0;
  return { ...page, results, loading: page.loading || isBehind };
}
