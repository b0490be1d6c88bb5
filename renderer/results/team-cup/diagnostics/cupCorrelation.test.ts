/*
 * Checks that the recorder drops its oldest flow at the limit, counts what it cannot match and
 * cleans the recorded numbers.
 */
import { expect, it } from 'vitest';
import { createCupCorrelation } from './cupCorrelation';

it('discards the oldest response when the limit is exceeded', () => {
  const recorder = createCupCorrelation({ enabled: true, limit: 2 });
  // The third id pushes out the first, and "other" is unmatched because of its form. The props
  // call for the dropped first id then raises unmatched to 2.
  for (const id of ['cup-flow-1', 'cup-flow-2', 'cup-flow-3', 'other']) recorder.response(id, { at: 1 });
  recorder.props('cup-flow-1', { at: 2 });
  recorder.dom('cup-flow-3', { at: 3, rows: NaN, firstPoints: [1, NaN, 3, 4] });
  expect(recorder.snapshot()).toMatchObject({
    counters: { response: 4, props: 1, dom: 1, unmatched: 2, evicted: 1 },
    flows: [{ id: 'cup-flow-2' }, { id: 'cup-flow-3', dom: { rows: null, firstPoints: [1, null, 3] } }],
  });
});
