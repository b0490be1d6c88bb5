/*
 * Checks what the provider does with messages of the cloud, on the desktop and in the web build.
 * The run mode, the cloud's reachability and the socket are replaced by mocks that read or write
 * the shared `world`: a test changes it, renders again or delivers a message, and then looks at
 * the hook's result, the store, the toasts or the mutations collected in `forwarded`. The parser
 * of import responses is also tested directly.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { subscribePassingEvents, type PassingEvent } from '../../../domain/stores/passingEvents';
import { getPassingsStore } from '../../../domain/stores/passingsStore';
import { FakeBackend } from '../../../testing/fakeBackend';
import { renderHookInPage } from '../../../testing/renderInPage';
import { NotificationProvider, useNotification } from './NotificationProvider';
import type { CloudMessage } from './notificationSocket';
import { parseParticipantImportResult } from './participantImportResult';

/**
 * `vi.mock` calls are moved above the imports, so what their factories use has to be hoisted as
 * well.
 */
const world = vi.hoisted(() => ({
  isDesktopApp: true,
  online: true,
  event_token: 'E',
  address: null as string | null,
  deliver: (_message: Record<string, unknown>) => {},
}));
vi.mock('../../runMode', () => ({
  // A getter, so that code reading the flag sees the value of the current test. A plain property
  // would keep the value from when the module was loaded.
  get isDesktopApp() {
    return world.isDesktopApp;
  },
}));
vi.mock('../../cloudOnline', () => ({ useCloudOnline: () => world.online }));
vi.mock('./notificationSocket', () => ({
  keepSocketOpen(address: string, { onMessage }: { onMessage: typeof world.deliver }) {
    // Keeps the provider's handler, so that a test can act as the cloud. The returned function
    // stands for closing the socket, hence a null address means that there is no connection.
    Object.assign(world, { address, deliver: onMessage });
    return () => (world.address = null);
  },
}));

let forwarded: unknown[];
let results: object;

function start() {
  // Records the variables of a mutation, so `forwarded` shows both the content and the order of
  // what reached the backend.
  const take = (args: object) => void forwarded.push(args);
  const backend = new FakeBackend({
    addPassingExt: take,
    addPexlaActionExt: take,
    applyEventConfigurationUpdate: take,
    // Reads `results` at the time of the query, so a test can change the answer between two
    // messages.
    getAutoPublicationStatus: () => ({ results }),
  });
  const page = renderHookInPage(useNotification, {
    backend,
    // Reads the event at each render: setting `world.event_token` and rendering again opens
    // another event.
    wrapper: ({ children }) => (
      <NotificationProvider company_api_token="KEY" event_token={world.event_token}>
        {children}
      </NotificationProvider>
    ),
  });
  return { ...page, backend };
}

const receive = (notification: string, fields: CloudMessage = {}) =>
  act(async () => {
    world.deliver({ notification, ...fields });
    // The handler is asynchronous and returns nothing to wait for. Batched passings can take
    // longer than these 20 ms, which is why the tests poll for them.
    await new Promise((resolve) => setTimeout(resolve, 20));
  });

beforeEach(() => {
  Object.assign(world, { isDesktopApp: true, online: true, event_token: 'E' });
  forwarded = [];
});

it('connects to the cloud only while the cloud is reachable', () => {
  const { rerender } = start();
  // The desktop address has no slash between `/dev` and the query.
  expect(world.address).toMatch(/\/dev\?event_token=E&user_api_token=KEY$/);
  world.online = false;
  rerender();
  expect(world.address).toBeNull();
});

it('discards the age group report when another event is opened', () => {
  const { result, rerender } = start();
  const { setAgeGroupNotificationPayload: setReport } = result.current;
  const report = { event_token: 'E' };
  act(() => setReport(report));
  expect(result.current.ageGroupNotificationPayload).toBe(report);
  world.event_token = 'F';
  rerender();
  expect(result.current.ageGroupNotificationPayload).toBeNull();
  // This setter belongs to event E. What it stores is marked with E and therefore dropped while F
  // is open.
  act(() => setReport(report));
  expect(result.current.ageGroupNotificationPayload).toBeNull();
});

it('forwards only complete messages for the open event to the backend', async () => {
  start();
  const timestamp = '2025-06-01T10:00:00.000';
  // None of the first four messages may arrive: a passing without a timestamp, a status update, a
  // race action without an `action_id`, and a configuration of another event.
  await receive('cloud_passing_processed', { chip: 'A' });
  await receive('cloud_passing_processed', { timestamp, is_status_update: true });
  await receive('cloud_race_action_processed', { bib: '1' });
  await receive('event_configuration_updated', { event_token: 'other' });
  await receive('cloud_passing_processed', {
    timestamp,
    bib: null,
    type: '',
    device_metadata: { a: 1 },
    more: 1,
  });
  await receive('cloud_race_action_processed', { action_id: 'A', raw_payload: { b: 2 }, more: 1 });
  await receive('event_configuration_updated', { event_token: 'E' });
  // The open event's token is filled in, the null bib is kept, the empty type becomes `CLOUD`, and
  // the unknown field `more` is dropped. Nested objects are sent as JSON text.
  const passing = { event_token: 'E', timestamp, bib: null, type: 'CLOUD', device_interface: 'CLOUD' };
  const action = { notification: 'cloud_race_action_processed', event_token: 'E', action_id: 'A' };
  await expect
    .poll(() => forwarded)
    .toEqual([
      { passing: { ...passing, device_metadata: '{"a":1}' } },
      { action: { ...action, raw_payload: '{"b":2}' } },
      { update: '{"notification":"event_configuration_updated","event_token":"E"}' },
    ]);
});

it('adds passings directly to the stores in the web build', async () => {
  world.isDesktopApp = false;
  start();
  const store = getPassingsStore('E');
  // Without a registered consumer the store would not keep the passing that the status update is
  // meant to change.
  const release = store.registerFullPassingsConsumer();
  const events: PassingEvent[] = [];
  const unsubscribe = subscribePassingEvents((event) => events.push(event));
  await receive('cloud_passing_processed', { passing_token: 7, race_token: 'R', status: 'VALID' });
  await expect.poll(() => events).toMatchObject([{ source: 'cloud', event_token: 'E', race_token: 'R' }]);
  // The token was the number 7 before and is text now, and both must refer to the same passing.
  // The update carries only `passing_status`, yet both status fields change.
  await receive('cloud_passing_processed', {
    passing_token: '7',
    is_status_update: true,
    passing_status: 'EOTR',
  });
  expect(store.getPassingsByScope()).toMatchObject([{ status: 'EOTR', passing_status: 'EOTR' }]);
  expect(forwarded).toEqual([]);
  unsubscribe();
  release();
});

it('notifies the operator of a publication unless it was automatic', async () => {
  const { backend } = start();
  // The limit is 120 seconds, so 90 seconds ago still counts as the automatic publication and 150
  // seconds ago does not.
  const automatic = (secondsAgo: number) => ({
    last_publish_source: 'AUTO',
    last_publish_result: 'SUCCESS',
    last_publish_completed_at: new Date(Date.now() - secondsAgo * 1000).toISOString(),
  });
  // The loop assigns the outer `results`, which the fake backend returns for each message.
  for (results of [{ current_publish_source: 'AUTO' }, automatic(90)])
    await receive('publish_results_finished');
  // Waits for both queries first, since a missing toast proves nothing while an answer is
  // outstanding.
  await waitFor(() => expect(backend.count('GetAutoPublicationStatus')).toBe(2));
  expect(screen.queryByRole('alert')).toBeNull();
  results = automatic(150);
  await receive('publish_results_finished');
  await screen.findByText('Leaderboard results published to Cloud');
});

describe('the result of a participant import', () => {
  const summary = { imported_new: [{ bib: '1' }], updated: [], duplicated: [], not_imported: [] };

  it('is provided to the screens', async () => {
    const { result } = start();
    await receive('new_participants_from_list_finished', { import_summary: JSON.stringify(summary) });
    // An unreadable response must not replace the summary that was received before.
    await receive('new_participants_from_list_finished', { import_summary: 'garbage' });
    expect(result.current.importParticipantsNotificationPayload).toEqual(summary);
  });

  it.each(['SUCCESS', '{"description":"SUCCESS"}'])('is still pending if the response is %s', (answer) => {
    expect(parseParticipantImportResult(answer)).toEqual({ status: 'accepted' });
  });

  // In order: the backend's own details, a general text if there are none, a summary that lacks
  // one of its lists, and JSON that is valid but holds no object.
  it.each([
    [{ description: 'ERROR', details: 'No such race' }, 'No such race'],
    [{ ...summary, description: 'ERROR' }, 'Failed to import participants'],
    [{ ...summary, not_imported: undefined }, 'Invalid participant import response'],
    ['null', 'Invalid participant import response'],
  ])('is an error if the response is %j', (answer, message) => {
    expect(() => parseParticipantImportResult(answer)).toThrow(message);
  });
});
