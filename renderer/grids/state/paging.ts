/*
 * Turns a wanted page and page size into whole numbers within range, so that callers can store the
 * result unchecked.
 */
import type { GridPaginationModel } from './gridHandle';

export const FIRST_PAGE: GridPaginationModel = { page: 0, pageSize: 100 };

/** Corrects invalid numbers. Returns the same object as before if nothing changes. */
export function nextPaging(
  current: GridPaginationModel,
  wanted: Partial<GridPaginationModel>,
): GridPaginationModel {
  // A missing number becomes NaN, which fails the checks below and gives the default, not the
  // current value.
  const { page = NaN, pageSize = NaN } = wanted;
  const next = {
    page: Number.isFinite(page) && page >= 0 ? Math.trunc(page) : FIRST_PAGE.page,
    pageSize: Number.isFinite(pageSize) && pageSize >= 1 ? Math.trunc(pageSize) : FIRST_PAGE.pageSize,
  };
  return next.page === current.page && next.pageSize === current.pageSize ? current : next;
}
