import { ApolloClient, ApolloLink, InMemoryCache } from '@apollo/client';
import { act, cleanup } from '@testing-library/react';
import { GraphQLError } from 'graphql';
import i18next from 'i18next';
import { of, Subject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { credentialsVar, signedOutCredentials, type Credentials } from '../data/reactiveVars';
import { renderHookInPage } from '../testing/renderInPage';
import { useAccountRecord } from './useAccountRecord';

const account = vi.hoisted(() => ({
  setUserInfo: vi.fn(async () => {}),
  setCloudAccountRequired: vi.fn(),
  setAccountLoadError: vi.fn(),
}));
const internet = vi.hoisted(() => ({ online: true }));
vi.mock('../data/account/authOperations', () => ({ authOperations: () => ({ operations: account }) }));
vi.mock('../data/useConnectivity', () => ({ useConnectivity: () => internet.online }));

const signedIn: Credentials = { ...signedOutCredentials, isAuthenticated: true, email: 'ada@example.com' };
const record = {
  __typename: 'User',
  api_token: null,
  company_api_token: 'c1',
  preferred_language: 'es',
  email: 'ADA@example.com',
};

let lookups: number;
let answer: ApolloLink.Result;
let realmUpdated: Subject<ApolloLink.Result>;

function renderAccount() {
  const link = new ApolloLink(({ operationName }) => {
    if (operationName === 'RealmUpdated') return realmUpdated;
    lookups += 1;
    return of(answer);
  });
  const client = new ApolloClient({ link, cache: new InMemoryCache() });
  return renderHookInPage(() => useAccountRecord(signedIn), {
    backend: { client },
  });
}

const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  credentialsVar(signedIn);
  internet.online = true;
  lookups = 0;
  answer = { errors: [new GraphQLError('no route to the cloud')] };
  realmUpdated = new Subject();
  return () => {
    cleanup();
    vi.useRealTimers();
  };
});

it('takes over the record and its language', async () => {
  const changeLanguage = vi.spyOn(i18next, 'changeLanguage').mockResolvedValue(i18next.t);
  answer = { data: { getUserInfoByEmail: record } };
  renderAccount();
  await wait(0);
  expect(account.setUserInfo).toHaveBeenCalledWith(expect.objectContaining({ company_api_token: 'c1' }));
  expect(changeLanguage).toHaveBeenCalledWith('es');
});

it.each([
  ['an account without a company', { data: { getUserInfoByEmail: { ...record, company_api_token: null } } }],
  ['an unknown account', { errors: [new GraphQLError('UserNotFound')] }],
])('leads %s to the cloud account', async (_case, given) => {
  answer = given;
  renderAccount();
  await wait(20_000);
  expect(account.setCloudAccountRequired).toHaveBeenCalledWith('ada@example.com');
  expect(lookups).toBe(1);
});

it('asks again every five seconds while online', async () => {
  renderAccount();
  await wait(0);
  await wait(5000);
  await wait(5000);
  expect(lookups).toBe(3);
});

it('asks the local backend again also offline, and at once when it speaks', async () => {
  internet.online = false;
  renderAccount();
  await wait(0);
  await wait(5000);
  expect(lookups).toBe(2);

  answer = { data: { getUserInfoByEmail: record } };
  await act(async () =>
    realmUpdated.next({
      data: {
        realmUpdated: {
          __typename: 'RealmSyncStatus',
          download_status: null,
          upload_status: null,
          sync_disabled: null,
        },
      },
    }),
  );
  await wait(0);
  expect(lookups).toBe(3);
  expect(account.setUserInfo).toHaveBeenCalledOnce();
});
