/*
 * Tests when the hook loads the account record, when it tries again and what it reports, using a
 * fake backend and fake timers. The backend counts the lookups and answers with the current
 * `response`, where an `Error` makes the lookup fail. Account operations and connectivity are
 * mocked, so a test observes just the calls and the number of lookups.
 */
import { act, cleanup } from '@testing-library/react';
import i18next from 'i18next';
import { beforeEach, expect, it, vi } from 'vitest';
import { credentialsVar, signedOutCredentials, type Credentials } from '../data/reactiveVars';
import { FakeBackend } from '../testing/fakeBackend';
import { renderHookInPage } from '../testing/renderInPage';
import { useAccountRecord } from './useAccountRecord';

/**
 * `vi.mock` calls are moved above the imports, so the values their factories use must be created
 * with `vi.hoisted`.
 */
const account = vi.hoisted(() => ({
  setUserInfo: vi.fn(async () => {}),
  setCloudAccountRequired: vi.fn(),
  setAccountLoadError: vi.fn(),
}));
/**
 * The mock reads this object at each render, so a test can go offline by changing `online` before
 * it renders.
 */
const internet = vi.hoisted(() => ({ online: true }));
vi.mock('../data/account/authOperations', () => ({ authOperations: () => ({ operations: account }) }));
vi.mock('../data/useConnectivity', () => ({ useConnectivity: () => internet.online }));

const signedIn: Credentials = { ...signedOutCredentials, isAuthenticated: true, email: 'ada@example.com' };
/**
 * The email differs from the signed-in one in letter case, so the first test also requires that
 * both count as the same account.
 */
const record = {
  company_api_token: 'c1',
  preferred_language: 'es',
  email: 'ADA@example.com',
};
/**
 * The hook ignores the contents of this message; its arrival is what matters.
 */
const syncStatus = {
  __typename: 'RealmSyncStatus',
  download_status: null,
  upload_status: null,
  sync_disabled: null,
  token: null,
  last_sync: null,
  connected: null,
  connecting: null,
  has_synced: null,
  download_progress: null,
  downloaded_ops: null,
  total_ops: null,
  upload_queue_count: null,
  upload_queue_bytes: null,
  upload_gate_mode: null,
  upload_gate_active: null,
  upload_gate_reason: null,
  upload_gate_raw_outstanding: null,
  upload_gate_status_pending: null,
  upload_gate_quiet_until_ms: null,
  download_error: null,
  upload_error: null,
  client_implementation: null,
  phase: null,
  error: null,
};

let lookups: number;
let response: object | null;
let backend: FakeBackend;

function renderAccount() {
  // Reads `response` at the time of the call, so a test can replace it between two lookups.
  const getUserInfoByEmail = () => {
    lookups += 1;
    return response;
  };
  backend = new FakeBackend({ getUserInfoByEmail });
  return renderHookInPage(() => useAccountRecord(signedIn), { backend });
}

/**
 * `act` lets React apply the updates caused by the timers before the test goes on. `wait(0)`
 * settles the first lookup without reaching the retry delay.
 */
const wait = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  // The hook compares its argument with this variable, so both must hold the same sign-in.
  credentialsVar(signedIn);
  internet.online = true;
  lookups = 0;
  response = new Error('no route to the cloud');
  // Vitest runs this after each test. Unmounting comes first, so a pending retry is cleared while
  // the fake timers are still installed.
  return () => {
    cleanup();
    vi.useRealTimers();
  };
});

it('switches to the language of the signed-in account', async () => {
  const changeLanguage = vi.spyOn(i18next, 'changeLanguage').mockResolvedValue(i18next.t);
  response = record;
  renderAccount();
  await wait(0);
  expect(account.setUserInfo).toHaveBeenCalledWith(expect.objectContaining({ company_api_token: 'c1' }));
  expect(changeLanguage).toHaveBeenCalledWith('es');
});

it.each([
  ['an account without a company', { ...record, company_api_token: null }],
  ['an unknown account', new Error('UserNotFound')],
])('reports that a cloud account is required for %s', async (_case, given) => {
  response = given;
  renderAccount();
  // This covers four retry delays, so a single lookup shows that no retry was scheduled.
  await wait(20_000);
  expect(account.setCloudAccountRequired).toHaveBeenCalledWith('ada@example.com');
  expect(lookups).toBe(1);
});

it('retries loading the record every five seconds while online', async () => {
  renderAccount();
  await wait(0);
  await wait(5000);
  await wait(5000);
  expect(lookups).toBe(3);
});

it('retries immediately when the local backend sends a message', async () => {
  internet.online = false;
  renderAccount();
  await wait(0);
  await wait(5000);
  // The second lookup came from the timer although the internet is offline. The third one below
  // must come from the message, as no further five seconds pass.
  expect(lookups).toBe(2);

  response = record;
  await act(async () => backend.send('RealmUpdated', { realmUpdated: syncStatus }));
  await wait(0);
  expect(lookups).toBe(3);
  expect(account.setUserInfo).toHaveBeenCalledOnce();
});
