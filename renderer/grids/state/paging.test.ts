/*
 * Checks that nextPaging truncates fractions, replaces unusable numbers with the defaults and
 * returns the current object when nothing changes.
 */
import { expect, it } from 'vitest';
import { nextPaging } from './paging';

it('corrects an invalid page number or page size', () => {
  const current = { page: 2, pageSize: 250 };
  expect(nextPaging(current, { page: 2.7, pageSize: 250 })).toBe(current);
  expect(nextPaging(current, { page: -1, pageSize: 0 })).toEqual({ page: 0, pageSize: 100 });
  expect(nextPaging(current, { page: NaN, pageSize: 500 })).toEqual({ page: 0, pageSize: 500 });
});
