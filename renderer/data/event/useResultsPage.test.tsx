/*
 * Tests how useResultsPage shows pages from a fake backend whose answer can be swapped at any
 * time. `renderGrid` renders the hook, and its `refetch` sets the next answer before it requests
 * it. The tests cover unusable responses, changed variables, a reset and buffered updates.
 */
import { act, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { GetResultsByRacePageDocument } from '../generated/variants/graphql';
import { useResultsPage } from './useResultsPage';

type Page = {
  items: unknown[] | null;
  total_count?: number;
  read_model_status?: string;
  read_request_id?: unknown;
};

/** The backend first returns `firstAnswer`, then the page that is passed to `refetch`. */
function renderGrid(firstAnswer: Page, bufferMs = 0) {
  const answer = { current: firstAnswer };
  const backend = new FakeBackend({
    // The page travels as a JSON string. The request's own id is echoed, but the answer is spread
    // after it, so a test can replace the id.
    getResultsByRacePage: ({ read_request_id }) => JSON.stringify({ read_request_id, ...answer.current }),
  });
  const grid = renderHookInPage(
    (variables: { offset?: number; search?: string }) =>
      useResultsPage(
        GetResultsByRacePageDocument,
        { variables: { event_token: 'E', race_token: 'A', ...variables } },
        { bufferMs },
      ),
    { backend, initialProps: {} },
  );
  const refetch = (next: Page) => {
    answer.current = next;
    return act(() => grid.result.current.refetch());
  };
  return { ...grid, answer, refetch };
}

it('keeps the last complete page if a response is incomplete', async () => {
  const { result, refetch } = renderGrid({ items: ['first'], total_count: 80 });
  await waitFor(() => expect(result.current.page?.items).toEqual(['first']));
  expect(result.current).toMatchObject({
    hasReadyPage: true,
    pending: false,
    refreshing: false,
    totalCount: 80,
  });

  await refetch({ items: ['half'], read_model_status: 'building' });
  expect(result.current).toMatchObject({ page: { items: ['first'] }, pending: true, refreshing: true });
  // This page is complete, but its id belongs to another request, so it is not shown.
  await refetch({ items: ['foreign'], read_request_id: 'other' });
  expect(result.current.page?.items).toEqual(['first']);
  // The answer has no `total_count`, so the total becomes the number of items, 1, and not the
  // earlier 80.
  await refetch({ items: ['second'] });
  expect(result.current).toMatchObject({ page: { items: ['second'] }, pending: false, totalCount: 1 });
});

it('keeps the row count while another page loads', async () => {
  const { result, rerender, answer } = renderGrid({ items: ['first'], total_count: 80 });
  await waitFor(() => expect(result.current.hasReadyPage).toBe(true));
  answer.current = { items: ['later'], total_count: 81 };
  // Another offset is still the same list, so the total stays at 80 until the new page brings 81.
  rerender({ offset: 50 });
  expect(result.current).toMatchObject({ page: null, hasReadyPage: false, totalCount: 80 });
  await waitFor(() => expect(result.current.totalCount).toBe(81));

  // Another search is a different list, so the old total no longer applies.
  rerender({ search: 'Ana' });
  expect(result.current.totalCount).toBe(0);
});

it('reloads the page after a reset', async () => {
  const { result, answer } = renderGrid({ items: ['first'] });
  await waitFor(() => expect(result.current.hasReadyPage).toBe(true));
  answer.current = { items: ['fresh'] };
  // Unlike a change of offset, a reset also drops the total. The page then loads again without a
  // call to `refetch`.
  act(() => result.current.reset());
  expect(result.current).toMatchObject({ page: null, hasReadyPage: false, totalCount: 0 });
  await waitFor(() => expect(result.current.page?.items).toEqual(['fresh']));
});

it('combines several updates within the buffer time into one', async () => {
  const { result, refetch } = renderGrid({ items: ['first'] }, 200);
  await waitFor(() => expect(result.current.hasReadyPage).toBe(true));
  await refetch({ items: ['second'] });
  await refetch({ items: ['third'] });
  expect(result.current).toMatchObject({ page: { items: ['first'] }, refreshing: true });
  const shown: unknown[] = [];
  // Each poll records the visible page, so the check below can tell whether `second` appeared in
  // between.
  await waitFor(() => {
    shown.push(result.current.page?.items?.[0]);
    expect(result.current.page?.items).toEqual(['third']);
  });
  expect(shown).not.toContain('second');

  // An empty page is expected at once, without waiting for the buffer time.
  await refetch({ items: [] });
  expect(result.current.page?.items).toEqual([]);
});
