/*
 * Checks how `PageClient` differs from Apollo's client, using links that answer from memory. One
 * test runs the same refetch list through `refetchQueries` and `mutate`; the other refetches while
 * an earlier request never finishes.
 */
import { ApolloLink, gql, InMemoryCache } from '@apollo/client';
import { NEVER, of } from 'rxjs';
import { expect, it, onTestFinished, vi } from 'vitest';
import { PageClient } from './PageClient';

const races = gql('query Races { races }');
/**
 * Same operation name as `races`, but a different document, so comparing whole documents would
 * miss it.
 */
const racesVariant = gql('query Races { races count }');
const groups = gql('query Groups { groups }');
const unused = gql('query Unused { unused }');
const list = [races, unused];

it.each<[string, (client: PageClient) => Promise<unknown>]>([
  ['refetchQueries()', (client) => client.refetchQueries({ include: list })],
  [
    'mutate()',
    (client) =>
      client.mutate({
        mutation: gql('mutation Save { save }'),
        refetchQueries: list,
        awaitRefetchQueries: true,
      }),
  ],
])('refetches only the active queries on the list: %s', async (_, refetch) => {
  const warn = vi.spyOn(console, 'warn');
  onTestFinished(() => warn.mockRestore());
  const requested: (string | undefined)[] = [];
  const link = new ApolloLink(({ operationName }) => {
    // The mutation itself is left out, so the list holds queries only.
    if (operationName !== 'Save') requested.push(operationName);
    return of({ data: { races: 1, count: 1, groups: 1, save: 'SUCCESS' } });
  });
  const client = new PageClient({ link, cache: new InMemoryCache() });
  const shown = [races, racesVariant, groups].map((query) => client.watchQuery({ query }));
  for (const query of shown) query.subscribe(() => {});
  await vi.waitUntil(() => shown.every((query) => !query.getCurrentResult().loading));
  // Forgets the three initial requests, so that only refetches are counted.
  requested.length = 0;

  await refetch(client);

  // `Races` appears twice, once for each variant. `Groups` is active but not listed, and `Unused`
  // is listed but not active.
  expect(requested).toEqual(['Races', 'Races']);
  expect(warn).not.toHaveBeenCalled();
});

it('sends a new request after a change, even if an earlier request is pending', async () => {
  // The first request never gets an answer. If the refetch shared it, the `await` below would
  // never finish.
  const answers = [NEVER, of({ data: { races: 2 } })];
  const client = new PageClient({ link: new ApolloLink(() => answers.shift()!), cache: new InMemoryCache() });
  const shown = client.watchQuery({ query: races });
  shown.subscribe(() => {});
  await client.refetchQueries({ include: [races] });
  expect(shown.getCurrentResult().data).toEqual({ races: 2 });
});
