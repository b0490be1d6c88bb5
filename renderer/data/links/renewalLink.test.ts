import { ApolloClient, ApolloLink, gql, InMemoryCache, Observable } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { beforeEach, expect, it, vi } from 'vitest';
import { replaceRefusedToken } from '../session/authSession';
import { createRenewalLink } from './renewalLink';

vi.mock('../session/authSession', () => ({ replaceRefusedToken: vi.fn() }));

let token: string;
let sent: string[];
let client: ApolloClient;

beforeEach(() => {
  token = 'old';
  sent = [];
  const backend = new ApolloLink((operation) => {
    const { Authorization } = operation.getContext().headers as { Authorization: string };
    sent.push(Authorization);
    const errors = [{ message: 'NotAuthorized' }];
    return new Observable((observer) => {
      observer.next(Authorization === 'new' ? { data: { add: 'SUCCESS' } } : { data: { add: null }, errors });
      observer.complete();
    });
  });
  const identity = new SetContextLink(() => ({ headers: { Authorization: token } }));
  const link = ApolloLink.from([createRenewalLink(), identity, backend]);
  client = new ApolloClient({ link, cache: new InMemoryCache() });
});

const add = () => client.mutate({ mutation: gql('mutation { add }') });

it('repeats a refused operation with a new token', async () => {
  vi.mocked(replaceRefusedToken).mockImplementation(
    async (refused) => refused === 'old' && !!(token = 'new'),
  );
  expect((await add()).data).toEqual({ add: 'SUCCESS' });
  expect(sent).toEqual(['old', 'new']);
});

it.each([
  { name: 'if no new token is available', isReplaced: false, times: 1 },
  { name: 'if the new token is refused too', isReplaced: true, times: 2 },
])('passes the error on to the caller: $name', async ({ isReplaced, times }) => {
  vi.mocked(replaceRefusedToken).mockResolvedValue(isReplaced);
  await expect(add()).rejects.toThrow('NotAuthorized');
  expect(sent).toHaveLength(times);
});
