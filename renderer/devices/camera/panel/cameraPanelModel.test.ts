/*
 * Checks how the panel's history merges new and older pages, and how the recording of a passing is
 * found across pages.
 */
import { expect, it } from 'vitest';
import { findRecordingAt, withFirstPage, withOlderPage } from './cameraPanelModel';

/**
 * Each letter is one recording: "cb" with cursor "b" is a page of c and b.
 */
const page = (ids: string, nextCursor?: string) => ({ items: [...ids].map((id) => ({ id })), nextCursor });

it('keeps older recordings in the list after a refresh', () => {
  // Without older pages, only the new page and the selected b remain, so c is dropped.
  expect(withFirstPage(page('cb', 'b'), page('ed', 'd'), 'b')).toEqual(page('edb', 'd'));
  const expanded = withOlderPage(page('dc', 'c'), page('cb', 'b'));
  // Once older pages are loaded, everything stays, and so does the cursor "b" at the end of the
  // list.
  expect(withFirstPage(expanded, page('ed', 'd'), 'c')).toMatchObject(page('edcb', 'b'));
});

// Time 25 lies between the finish recordings, 10 to 20 and 40 onwards, so only the start has a
// match.
it.each([
  [45, 'finish', 'running'],
  [15, 'finish', 'old'],
  [25, 'start', 'elsewhere'],
  [25, 'finish', undefined],
  [5, 'finish', undefined],
])(
  'finds the recording that shows a passing: time %i, checkpoint "%s" → %s',
  async (utcMs, checkpointToken, id) => {
    // Without `to`, the recording is still running and has no upper limit.
    const recording = (name: string, place: string, from: number, to?: number) => ({
      id: name,
      checkpointToken: place,
      startedAt: new Date(from).toISOString(),
      endedAt: to ? new Date(to).toISOString() : null,
    });
    const found = await findRecordingAt({ utcMs, checkpointToken }, async (cursor) =>
      cursor
        ? { items: [recording('old', 'finish', 10, 20)] }
        : {
            items: [recording('running', 'finish', 40), recording('elsewhere', 'start', 20, 30)],
            nextCursor: 'more',
          },
    );
    expect(found?.id).toBe(id);
  },
);
