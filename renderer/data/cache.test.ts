/*
 * Checks the field policies of the GraphQL cache by writing answers and reading them back, without
 * a server. A new cache before each test keeps stored answers from leaking into the next one. The
 * last test instead imports the module's shared cache, because only that one has the cleanup
 * timer, and it uses real garbage collection to prove that replaced rows are released.
 */
import { gql } from '@apollo/client';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createGraphqlCache } from './cache';

let cache: ReturnType<typeof createGraphqlCache>;
beforeEach(() => {
  cache = createGraphqlCache();
});

describe('passings feed', () => {
  const FEED = gql`
    query GetPassingsFeed($event_token: ID!, $checkpoint_token: ID, $cursor: String, $before: String) {
      getPassingsFeed(
        event_token: $event_token
        checkpoint_token: $checkpoint_token
        cursor: $cursor
        before: $before
      ) {
        passing_token
        status
      }
    }
  `;
  type Page = { passing_token: string | null; status: string }[];
  const passing = (token: string | null, status = 'VALID') => ({ passing_token: token, status });
  const store = (page: Page, variables: object = {}) =>
    cache.writeQuery({
      query: FEED,
      variables: { event_token: 'E', ...variables },
      data: { getPassingsFeed: page },
    });
  const read = (variables: object = {}) =>
    cache
      .readQuery<{ getPassingsFeed: Page }>({ query: FEED, variables: { event_token: 'E', ...variables } })
      ?.getPassingsFeed.map(({ passing_token, status }) => `${passing_token} ${status}`);

  // The first occurrence of a token wins. With `cursor` the new page goes in front, so 4, 3
  // (rejected), 3, 2 becomes 4, 3 (rejected), 2. With `before` it goes behind, so the stored 2
  // stays valid and the late rejected 2 is dropped, as is the row without a token.
  it('merges newer and older pages into one list', () => {
    store([passing('3'), passing('2')]);
    store([passing('4'), passing('3', 'REJECTED')], { cursor: '3' });
    store([passing('2', 'REJECTED'), passing('1'), passing(null)], { before: '2' });
    expect(read()).toEqual(['4 VALID', '3 REJECTED', '2 VALID', '1 VALID']);
  });

  // The checkpoint is part of the storage key, whereas `cursor` and `before` are not. The row
  // without a token survives here because the first page of an empty list is stored unfiltered.
  it('keeps a separate list for each checkpoint', () => {
    store([passing(null), passing('1')], { checkpoint_token: 'FINISH' });
    store([passing('9')], { checkpoint_token: 'START' });
    expect(read({ checkpoint_token: 'FINISH' })).toEqual(['null VALID', '1 VALID']);
  });
});

it('reuses the objects of unchanged rows', () => {
  const query = gql`
    query GetClassicalRaceProgress {
      getClassicalRaceProgress {
        read_model_version
        items {
          participant_token
          position
          checkpoints {
            checkpoint_rank
          }
        }
      }
    }
  `;
  const standing = (read_model_version: number, positions: Record<string, number>) => {
    const items = Object.entries(positions).map(([participant_token, position]) => ({
      participant_token,
      position,
      checkpoints: [{ checkpoint_rank: 1 }],
    }));
    const data = { getClassicalRaceProgress: { read_model_version, items } };
    // `overwrite` imitates a refetch: the merge function gets no `existing` value and has to
    // compare with `existingData`.
    cache.writeQuery({ query, data, overwrite: true });
    return cache.readQuery<typeof data>({ query })!.getClassicalRaceProgress.items;
  };
  // Ana keeps position 1, so her row must stay the same object although Mia now precedes her in
  // the list. Eva moves from 2 to 3 and gets a new object. The final write has version 1, older
  // than 2, so its empty list is ignored.
  const [ana, eva] = standing(1, { ana: 1, eva: 2 });
  const rows = standing(2, { mia: 1, ana: 1, eva: 3 });
  expect(rows.map(({ position }) => position)).toEqual([1, 1, 3]);
  expect(rows[1]).toBe(ana);
  expect(rows[2]).not.toBe(eva);
  expect(standing(1, {})).toBe(rows);
});

describe('read models', () => {
  const STATE = gql`
    query GetRaceDashboardCompactState($event_token: ID!, $race_token: ID!) {
      getRaceDashboardCompactState(event_token: $event_token, race_token: $race_token)
    }
  `;
  const variables = { event_token: 'E', race_token: 'R' };

  it.each([
    { name: 'an older version', incoming: '{"read_model_version":11}', kept: true },
    { name: 'a newer version', incoming: '{"read_model_version":13}', kept: false },
    { name: 'no version', incoming: '{}', kept: false },
  ])('replaces a cached read model unless the received one is older: $name', ({ incoming, kept }) => {
    // A normal write and a refetch hand the stored value to the merge function differently, so
    // each version is tried both ways.
    for (const overwrite of [false, true]) {
      const stored = '{"read_model_version":12}';
      cache.writeQuery({
        query: STATE,
        variables,
        data: { getRaceDashboardCompactState: stored },
        overwrite: true,
      });
      cache.writeQuery({
        query: STATE,
        variables,
        data: { getRaceDashboardCompactState: incoming },
        overwrite,
      });
      const answer = cache.readQuery<Record<string, string>>({ query: STATE, variables });
      expect(answer?.getRaceDashboardCompactState).toBe(kept ? stored : incoming);
      // `beforeEach` does not run between passes of this loop. Without a new cache, version 13
      // from the first pass would stop version 12 from being stored in the second.
      cache = createGraphqlCache();
    }
  });
});

it('returns the same registration summary for an empty filter as without a filter', () => {
  const SUMMARY = gql`
    query GetParticipantsRegistrationSummary($event_token: ID!, $filter: [FilterInput]) {
      getParticipantsRegistrationSummary(event_token: $event_token, filter: $filter) {
        total
      }
    }
  `;
  const data = { getParticipantsRegistrationSummary: { total: 7 } };
  cache.writeQuery({ query: SUMMARY, variables: { event_token: 'E' }, data });
  const read = (filter: object[]) =>
    cache.readQuery({ query: SUMMARY, variables: { event_token: 'E', filter } });
  // The empty list shares the key of the answer stored without a filter. A real filter has its own
  // key, so the read finds nothing and gives null instead of a wrong total.
  expect(read([])).toEqual(data);
  expect(read([{ key: 'bib' }])).toBeNull();
});

it('frees the memory of rows that are no longer in a list', async () => {
  // The fake `setInterval` must be in place before the import, because the module starts its
  // cleanup timer while loading. The reset makes the import run the module again, as the import at
  // the top has already loaded it.
  vi.useFakeTimers({ toFake: ['setInterval'] });
  vi.resetModules();
  const { graphqlCache } = await import('./cache');
  const query = gql`
    query GetParticipantsPage {
      getParticipantsPage {
        items {
          bib
        }
      }
    }
  `;
  type Answer = { getParticipantsPage: { items: object[] } };
  const answer = (bib: string) => {
    graphqlCache.writeQuery({ query, data: { getParticipantsPage: { items: [{ bib }] } } });
    // Only a weak reference leaves this function. A strong one in the test would keep the row
    // alive and the poll would never succeed.
    return new WeakRef(graphqlCache.readQuery<Answer>({ query })!.getParticipantsPage.items[0]!);
  };
  const replaced = answer('1');
  answer('2');

  // One full interval passes, so the cleanup runs once, after the second write has replaced row 1.
  vi.advanceTimersByTime(60_000);
  vi.useRealTimers();
  setFlagsFromString('--expose-gc');
  // Setting the flag at run time does not add `gc` to the current global object, but a newly
  // created context has it.
  const collectGarbage = runInNewContext('gc') as () => void;
  // One garbage collection may not free the row, for example while compiled code still references it.
  await expect
    .poll(() => {
      collectGarbage();
      return replaced.deref() === undefined;
    })
    .toBe(true);
});
