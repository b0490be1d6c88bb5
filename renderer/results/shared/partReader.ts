import {
  isResultsPagePending,
  normalizePage,
  readModelVersion,
  type ResultsPage,
} from '../../domain/contracts/readModels';
import type { ReadPart } from '../../grids/export/readAllRows';

type Part = Parameters<ReadPart<never>>[0];

/** Loads one part of a list for an export. Rejects while the backend is still computing the list. */
export function partReader<Row>(
  requestPart: (part: Part) => Promise<unknown>,
  rowsOf = (items: readonly unknown[]) => items as readonly Row[],
): ReadPart<Row> {
  return async (part) => {
    const page = normalizePage<ResultsPage>(await requestPart(part));
    if (isResultsPagePending(page) || !page?.items) throw new Error('Could not refresh results');
    return {
      rows: rowsOf(page.items),
      total: Number(page.total_count ?? page.items.length),
      version: readModelVersion(page),
    };
  };
}
