/*
 * Runs the store against a fake transport that answers each operation with a prepared object, so
 * no request leaves the test. The bootstrap answer holds a single organisation, so discover also
 * chooses it and loads its status. Most tests therefore start from a linked grant after one call.
 * The clock is fake and stands at the server time of the answers, exactly 24 hours before the
 * grant expires.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { connectionContext } from '../../domain/contracts/connectorProtocol';
import { ConnectorStore, isAuthorized } from './ConnectorStore';

const environment = { baseUrl: 'https://example.com', clientId: 'assistant' };
const context = connectionContext('ada', 'club', environment);
const names = { applicationName: 'Assistant', organizationName: 'Club' };
const account = { serverTime: '2027-05-01T10:00:00Z', accountEmail: 'ada@example.com', canLink: true };
const grant = {
  ...names,
  id: 'grant',
  context,
  scope: { mode: 'all', events: [], consentedEventCount: null },
  permissions: [{ id: 'read_data', label: 'Read', access: 'read' }],
  consentDuration: '24h',
  expiresAt: '2027-05-02T10:00:00Z',
};

beforeEach(() => void vi.useFakeTimers({ now: new Date(account.serverTime) }));
afterEach(() => void vi.useRealTimers());

/**
 * The first argument overrides fields of the grant in the status answer, the second is the whole
 * answer to a revocation.
 */
function storeWith(grantChanges = {}, revoke: object = {}) {
  const answers = {
    bootstrap: { ...account, ...names, contexts: [{ context, ...names }] },
    status: { ...account, context, status: 'linked', grant: { ...grant, ...grantChanges } },
    revoke,
  };
  return new ConnectorStore(async (operation) => answers[operation], environment);
}

it("shows the assistant's access until it expires", async () => {
  const store = storeWith();
  await store.discover();
  expect(isAuthorized(store.getSnapshot().state)).toBe(true);
  // 24 * 3600 * 1000 ms is exactly the time left, so the expiry timer fires, finds 0 ms left and
  // changes the state.
  vi.advanceTimersByTime(24 * 3600 * 1000);
  expect(store.getSnapshot().state.kind).toBe('expired');
});

it.each([
  { context: { ...context, subjectId: 'eve' } },
  { permissions: [{ id: 'everything', label: 'All', access: 'write' }] },
  { expiresAt: 'soon' },
])('shows an error if the response contains invalid data: %j', async (changes) => {
  const store = storeWith(changes);
  await store.discover();
  expect(store.getSnapshot().state).toEqual({ kind: 'error' });
});

it.each([
  ['grant', { state: { kind: 'unlinked' }, dialog: null }],
  ['another', { state: { kind: 'unknown' }, isRevokeUncertain: true }],
])('confirms a revocation only if the response names the revoked grant: %s', async (grantId, view) => {
  const store = storeWith({}, { context, grantId, status: 'revoked' });
  await store.discover();
  store.openDialog('disconnect');
  await store.revoke();
  expect(store.getSnapshot()).toMatchObject(view);
});

it('shows an unconfirmed revocation until the dialog is closed', async () => {
  const store = storeWith({}, { context, grantId: 'another', status: 'revoked' });
  await store.discover();
  store.openDialog('disconnect');
  // Not awaited yet: revoke sets its flag before its first await, so the next discover returns at
  // once instead of aborting the revocation.
  const revocation = store.revoke();
  await store.discover();
  await revocation;
  // The revocation has failed by now, and the uncertainty flag blocks this call too.
  await store.discover();
  expect(store.getSnapshot()).toMatchObject({ isRevokeUncertain: true, dialog: { mode: 'disconnect' } });

  store.closeDialog();
  // closeDialog does not return the promise of its reload, so the test has to wait for the state.
  await vi.waitFor(() => expect(isAuthorized(store.getSnapshot().state)).toBe(true));
});

it('ignores a response that arrives after the sign-out', async () => {
  const store = storeWith();
  const discovery = store.discover();
  // Aborts the signal that the running discovery holds, so its organisations are dropped when the
  // answer arrives.
  store.reset();
  await discovery;
  expect(store.getSnapshot()).toMatchObject({ organizations: [], state: { kind: 'unknown' } });
});
