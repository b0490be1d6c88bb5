import { once } from 'node:events';
import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { gunzipSync } from 'node:zlib';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import * as envelopes from '../../backend/cloud/screens/snapshotEnvelope';
import type { EventStore } from '../../backend/storage/eventStore';
import { startTestBackend, type TestBackend } from '../../backend/testing/testBackend';
import type { EventScreen } from '../../renderer/domain/generated/records';
import { beginRecording, readPlaylist } from '../cameras/practice/practiceCamera';
import { CAMERA_MODEL } from '../devices/cloudDevices';
import { startTestCloud, type TestCloud } from '../testing/testCloud';
import { subscribeInCloud } from '../testing/testRealtime';

const PUBLIC = { 'x-api-key': 'public-key' };
const LONG = { timeout: 15_000 };

let cloud: TestCloud;
let desktop: TestBackend;
let event_token: string;
let race_token: string;
let checkpoint_token: string;

const headersOf = ({ idToken }: { idToken: string }) => ({ Authorization: idToken });

/** By default, the owner's browser sends the document. */
function web<Value = string>(name: string, variables: object = {}, headers?: Record<string, string>) {
  const { query } = JSON.parse(desktop.requestOf(name).init.body) as { query: string };
  return cloud.ask<Value>(query, { event_token, ...variables }, headers);
}

const finish = (bib: string) =>
  desktop.call('AddManualPassingV2', {
    event_token,
    checkpoint_token,
    passing: { bib, timestamp: '2026-05-01T10:40:00.000' },
  });

const eventNames = async (backend = desktop, { company_api_token } = cloud.owner) =>
  (await backend.call('GetCompanyEvents', { company_api_token })).map(({ name }) => name);

beforeEach(async () => {
  cloud = await startTestCloud(['Timer@example.org']);
  desktop = await startTestBackend({ cloud });
  cloud.settings.backendPort = desktop.backend.port;
  const { call } = desktop;
  await call('GetUserInfoByEmail', { email: cloud.owner.email });
  event_token = await call('NewEvent', { event: { name: 'City Run', start_date: '2026-05-01' } });
  await call('NewCheckpoint', { event_token, checkpoint: { name: 'Finish', bounce_time: 60 } });
  ({ checkpoint_token } = (await call('GetCheckpointsList', { event_token }))[0]!);
  const checkpoints = [{ checkpoint_token, checkpoint_type: 'FINISH', lap_id: 9999 }];
  await call('NewRace', { event_token, race: { name: '10K', timing_format: 'CLASSICAL', checkpoints } });
  race_token = (await call('GetRacesList', { event_token }))[0]!.race_token!;
  const race = { process_passings: true, start_timestamp: '2026-05-01T10:00:00.000' };
  await call('SaveRace', { event_token, race_token, race });
  const participants = [
    { bib: '1', name: 'Ana', email: 'ana@example.org', city: 'Porto', individual_start_time: '10:05:00' },
    { bib: '2', name: 'Bo' },
  ];
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });
});

afterEach(async () => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  await desktop.stop();
  await cloud.stop();
  expect(desktop.failures).toEqual([]);
});

describe('access to the backend from the web app', () => {
  const readings = () => `subscription { passingAdded(event_token: "${event_token}") { bib } }`;

  test.each([
    ['a request without a token', () => ({})],
    ['a request with a forged token', () => ({ Authorization: `${cloud.owner.idToken}x` })],
    ['a request with only the public key', () => PUBLIC],
    ['a user of another company', async () => headersOf(await cloud.signUp('eve@example.org'))],
  ])('refuses %s', async (_name, headersOfCaller) => {
    const headers = await headersOfCaller();
    const share = { destination_email: 'timer@example.org', event_name: 'Mine' };
    for (const [name, variables] of Object.entries({
      GetParticipantsList: {},
      GetEventConfiguration: {},
      SaveEventConfiguration: { event_info: { name: 'Mine' } },
      DisconnectLocalDevices: {},
      ResetEvent: {},
      DeleteEvent: {},
      CloneEvent: { event: { name: 'Mine' } },
      ShareEventAsAdmin: share,
      RequestChipBibReferenceImportUpload: { operation: 'REPLACE' },
    })) {
      await expect(web(name, variables, headers), name).rejects.toThrow('NotAuthorized');
    }
    const { messages } = await subscribeInCloud(cloud, readings(), headers);
    await expect.poll(() => messages[0]?.payload?.errors).toMatchObject([{ message: 'NotAuthorized' }]);
    expect(await eventNames()).toEqual(['City Run']);
  });

  test("refuses file and reader operations, even for the event's owner", async () => {
    const exported = `exportEventToFile(event_token: "${event_token}", file_path: "/none/x.tar.gz") { path }`;
    for (const query of [
      `mutation { ${exported} }`,
      `mutation { watchEvent: ${exported} }`,
      `mutation { ... on Mutation { ${exported} } }`,
      `mutation { watchEvent(event_token: "${event_token}") ${exported} }`,
      'mutation { importEventFromFile(file_path: "/none/x.tar.gz") { description } }',
      `mutation { disconnectLocalDevices(event_token: "${event_token}") }`,
      `{ packSharedEvent(event_token: "${event_token}", event_name: "x", options: {}) }`,
    ]) {
      await expect(cloud.ask(query), query).rejects.toThrow('NotAuthorized');
    }
  });

  test('refuses to delete or clone an event if the request bypasses the cloud', async () => {
    await expect(desktop.call('DeleteEvent', { event_token })).rejects.toThrow('CloudOnly');
    await expect(desktop.call('CloneEvent', { event_token, event: { name: 'x' } })).rejects.toThrow(
      'CloudOnly',
    );
  });

  test('sends live readings to web pages', async () => {
    const { messages, socket } = await subscribeInCloud(cloud, readings(), headersOf(cloud.owner));
    await expect.poll(() => desktop.backend.publisher.subscriberCount('passingAdded')).toBe(1);
    await finish('2');
    await expect.poll(() => messages[0]?.payload?.data).toEqual({ passingAdded: { bib: '2' } });
    await Promise.all([once(socket, 'close'), desktop.restart()]);
  });

  test('notifies only web pages of changed settings', async () => {
    const desktopPage = await cloud.listen(event_token);
    const webPage = await cloud.listen(event_token, undefined, '/dev/');
    await desktop.call('SaveEventConfiguration', { event_token, event_info: { location: 'Porto' } });
    await expect
      .poll(() => webPage.at(-1))
      .toMatchObject({
        notification: 'event_configuration_updated',
        changed_fields: ['location'],
      });
    expect(desktopPage).toEqual([]);
  });
});

describe('operations that only the web app has', () => {
  const stored = (token: string, backend = desktop) => backend.backend.database.openEvent(token)!;
  const startTimesIn = ({ participants }: EventStore) =>
    [...participants.values()].map(({ individual_start_time }) => individual_start_time);

  async function publish(): Promise<() => Promise<Response>> {
    const { payload } = JSON.parse(await desktop.call('PublishEvent', { event_token })) as {
      payload: string;
    };
    await desktop.call('SaveEventConfiguration', { event_token, event_info: { status: 'PUBLISHED' } });
    await desktop.call('MakeAthletesPublicationWithCore', { event_token });
    return () => fetch(`${cloud.settings.publicEventsUrl}/event/${payload}`);
  }

  test.each([true, false])(
    'clones an event as a draft that has not started (participants copied: %s)',
    async (wanted) => {
      await finish('1');
      await publish();
      await desktop.call('SaveEventConfiguration', {
        event_token,
        event_info: { season_date: '2026-12-31' },
      });
      const references = [{ chip_code: 'A', bib: '1' }];
      await desktop.call('ApplyChipBibReferenceMutation', { event_token, operation: 'REPLACE', references });
      for (const [bib, chip] of Object.entries({ 1: 'none', 2: 'A' })) {
        const { participant_token } = stored(event_token).participantByBib(bib)!;
        const participant = { participant_token, chip, tt_initial_section_missing: true };
        await desktop.call('SaveParticipantInfo', { event_token, participant });
      }
      const event = { name: 'Next year', start_date: '2027-04-30' };
      const clone = stored(await web('CloneEvent', { event, copy_participants: wanted }));
      expect(clone.event).toMatchObject({ ...event, season_date: '2027-12-31', status: 'DRAFT' });
      expect([...clone.races.values()]).toMatchObject([{ start_timestamp: null, process_passings: false }]);
      expect(clone.passings.size).toBe(0);
      expect(startTimesIn(clone)).toEqual(wanted ? [null, null] : []);
      expect([...clone.participants.values()].filter((each) => each.tt_initial_section_missing)).toEqual([]);
      const table = { event_token: clone.token, references };
      expect(await desktop.call('GetChipBibReferenceWarnings', table)).toEqual(
        wanted ? [expect.stringContaining('"A (2 → 1)"')] : [],
      );
      expect(clone.races.has(race_token)).toBe(false);
      const status = await web('GetEventMaintenanceStatus', { event_token: clone.token });
      expect(JSON.parse(status)).toMatchObject({ status: 'ready', stage: 'action_clone_ready' });
    },
  );

  test('removes published results when an event is reset', async () => {
    const publicPage = await publish();
    expect(await (await publicPage()).text()).toContain('Ana');
    expect(await desktop.call('ResetEvent', { event_token })).not.toBe('SUCCESS');
    expect(await web('ResetEvent')).toBe('SUCCESS');
    expect(await (await publicPage()).text()).not.toContain('Ana');
  });

  test('deletes an event from the backend and the cloud', async () => {
    await finish('1');
    const publicPage = await publish();
    await desktop.call('NewEventScreen', { event_token, screen: { screen_type: 'podiums' } });
    await expect.poll(() => web('GetEventScreens', {}, PUBLIC), LONG).toHaveLength(1);
    const { device_token } = cloud.addDevice('Pexla', 'J1');
    await desktop.call('AddCloudDevice', { event_token, device_token, device: {} });
    const held = stored(event_token);

    expect(await web('DeleteEvent')).toBe('SUCCESS');
    expect(await eventNames()).toEqual([]);
    expect((await publicPage()).status).toBe(404);
    expect(await web('GetEventScreens', {}, PUBLIC)).toEqual([]);
    expect(await web('GetCompanyCloudDevicesList', cloud.owner)).toMatchObject([{ in_use: false }]);
    expect(() => held.save({ event: { name: 'Back' } })).toThrow('EventNotFound');
    const next = await desktop.call('NewEvent', { event: { name: 'Next' } });
    expect(stored(next).passings.size).toBe(0);
  });

  test("deletes an event's footage even if a camera is still recording", async () => {
    const { key } = cloud.addDevice(CAMERA_MODEL, 'Finish');
    async function filmIn(event: string) {
      const { items } = await cloud.ask<{ items: object[] }>('{ vistrels { items { id revision } } }');
      await cloud.ask(
        `mutation ($id: ID!, $event: ID!, $revision: Int!) {
          assignVistrel(id: $id, eventToken: $event, checkpointToken: "finish", expectedRevision: $revision) { id }
        }`,
        { ...items[0], event },
      );
      const recording = await beginRecording(cloud.url, key);
      await recording.upload(readPlaylist('e2e/support/clock-footage/clock.m3u8')[0]!, Date.now());
      return recording.id;
    }
    await filmIn(event_token);
    expect(await web('DeleteEvent')).toBe('SUCCESS');
    const next = await filmIn('next');
    expect(readdirSync(join(cloud.folder, 'recordings'))).toEqual([next]);
  });

  test('imports a large chip-to-bib table in a background job', async () => {
    async function importRows(references: unknown) {
      const operation = 'REPLACE';
      const target = await web<Record<string, string>>('RequestChipBibReferenceImportUpload', { operation });
      const { job_id, upload_url } = target;
      await expect(web('CommitChipBibReferenceImport', target)).rejects.toThrow('not uploaded');
      const body = JSON.stringify({ schema_version: 1, event_token, job_id, operation, references });
      const upload = async () => (await fetch(upload_url!, { method: 'PUT', body })).status;
      expect([await upload(), await upload()]).toEqual([200, 403]);
      await web('CommitChipBibReferenceImport', target);
      const job = () => web<{ status: string }>('GetChipBibReferenceImportStatus', target);
      await expect.poll(async () => (await job()).status, LONG).not.toBe('PROCESSING');
      return job();
    }
    const rows = Array.from({ length: 1500 }, (_, index) => ({
      chip_code: `C${index}`,
      bib: `${index + 1}`,
    }));
    expect(await importRows(rows)).toMatchObject({
      status: 'READY',
      written_rows: 1500,
      reference_count_before: 0,
      reference_count_after: 1500,
    });
    expect(await importRows([{ chip_code: 'X', bib: '' }])).toMatchObject({
      status: 'ERROR',
      errors: [{ chip_code: 'X' }],
    });
    expect(await importRows(undefined)).toMatchObject({ status: 'ERROR' });
    expect(stored(event_token).chipReferences.size).toBe(1500);
  });

  test('lets only an owner or administrator delete an event', async () => {
    desktop.backend.accounts.stored!.user_type = 'USER';
    await expect(web('DeleteEvent')).rejects.toThrow('NotAuthorized');
  });

  test("delivers a shared event exactly once, when the other company's backend fetches it", async () => {
    await finish('1');
    const device = { device_name: 'Mat', ip_address: '10.0.0.9', port: 10_000 };
    expect(await desktop.call('AddLocalDevice', { event_token, device })).toBe('SUCCESS');
    const other = await cloud.signUp('bo@example.org');
    const request = { destination_email: other.email, event_name: 'Your copy' };
    expect(
      await web('PreviewShareEventAsAdmin', { ...request, destination_email: 'no@example.org' }),
    ).toMatchObject({ is_valid: false });
    expect(
      await web('PreviewShareEventAsAdmin', { ...request, options: { include_participants: false } }),
    ).toMatchObject({
      is_valid: true,
      options: { include_passings: false },
      available_counts: { participants: 2, passings: 1, local_devices: 1 },
    });
    const copyToken = await web('ShareEventAsAdmin', request);
    expect(await eventNames()).toEqual(['City Run']);

    const theirs = await startTestBackend({ cloud: { ...cloud, owner: other } });
    try {
      await expect.poll(() => eventNames(theirs, other)).toEqual(['Your copy']);
      const copy = stored(copyToken, theirs);
      expect(copy.passings.size).toBe(1);
      expect(startTimesIn(copy)).toEqual(['10:05:00', undefined]);
      expect([...copy.devices.values()]).toMatchObject([
        { device_status: 'CONFIG_PENDING', ip_address: null },
      ]);
      await expect
        .poll(() => cloud.ask('{ getSharedEvent { event_token } }', {}, headersOf(other)))
        .toBeNull();

      cloud.settings.backendPort = theirs.backend.port;
      const asNoAdmin = web('ShareEventAsAdmin', { ...request, event_token: copyToken }, headersOf(other));
      await expect(asNoAdmin).rejects.toThrow('NotAuthorized');
    } finally {
      await theirs.stop();
    }
  });
});

describe('live screens in the cloud', () => {
  async function launch(screens: EventScreen[]): Promise<void> {
    for (const screen of screens) await desktop.call('NewEventScreen', { event_token, screen });
    await expect.poll(() => web('GetEventScreens', {}, PUBLIC), LONG).toHaveLength(screens.length);
  }

  const snapshot = async (screen_token: string, access_code: string, bib?: string) => {
    const name = bib ? 'GetScreenRegistration' : 'GetScreensSnapshot';
    return (await web<{ payload: string }>(name, { screen_token, access_code, bib }, PUBLIC)).payload;
  };
  const KIOSK = { screen_token: 'A', screen_type: 'race-check', access_code: '1111', cloud_enabled: true };
  const enter = (name: string) =>
    desktop.call('NewParticipantsFromList', {
      event_token,
      race_token,
      participants: [{ bib: '3', name }],
      clean: false,
    });
  const unpacked = (envelope: string) =>
    String(gunzipSync(Buffer.from((JSON.parse(envelope) as { data: string }).data, 'base64')));

  test('shows a screen only if the request contains its access code', async () => {
    await launch([
      KIOSK,
      { screen_token: 'B', screen_type: 'race-progress', access_code: '2222' },
      { screen_token: 'C', screen_type: 'race-check', access_code: '3333' },
    ]);
    expect(JSON.stringify(await web('GetEventScreens', {}, PUBLIC))).not.toContain('1111');
    expect(JSON.stringify(await web('GetEventScreens'))).toContain('1111');
    const bare = `{ getScreensSnapshot(event_token: "${event_token}") { updated_at payload } }`;
    expect(await cloud.ask(bare, {}, PUBLIC)).toEqual({ updated_at: expect.any(String), payload: null });
    await expect(cloud.ask(bare, {}, {})).rejects.toThrow('NotAuthorized');
    for (const [screen, code] of [
      ['A', '2222'],
      ['A', ''],
      ['C', '3333'],
      ['D', '1111'],
    ] as const) {
      await expect(snapshot(screen, code)).rejects.toThrow('ScreenAccessDenied');
    }
    await expect.poll(() => snapshot('B', '2222'), LONG).toBeTruthy();
    const { screens, views } = JSON.parse(unpacked(await snapshot('B', '2222'))) as Record<string, unknown>;
    expect([screens, views]).toEqual([
      [{ screen_token: 'B', screen_type: 'race-progress', view_key: 'B' }],
      { B: {} },
    ]);

    const updates = `subscription { screensSnapshotUpdated(event_token: "${event_token}") { version payload } }`;
    const { messages } = await subscribeInCloud(cloud, updates, PUBLIC);
    await enter('Cy');
    await expect.poll(async () => unpacked(await snapshot('A', '1111')), LONG).toContain('"Cy"');
    expect(messages[0]?.payload?.data).toMatchObject({ screensSnapshotUpdated: { payload: null } });
  });

  test('uploads offline changes when the event is opened again', async () => {
    await launch([KIOSK]);
    await expect.poll(() => snapshot('A', '1111'), LONG).toBeTruthy();
    await cloud.goAway();
    await enter('Cy');
    await desktop.restart();
    await cloud.comeBack();
    expect(unpacked(await snapshot('A', '1111'))).not.toContain('"Cy"');
    await desktop.call('GetRacesList', { event_token });
    await expect.poll(async () => unpacked(await snapshot('A', '1111')), LONG).toContain('"Cy"');

    const isLate = async () => (await cloud.ask<{ is_late: boolean }>(head, {}, PUBLIC)).is_late;
    const head = `{ getScreensSnapshot(event_token: "${event_token}") { is_late } }`;
    expect(await isLate()).toBe(false);
    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 40_000 });
    expect(await isLate()).toBe(true);
  });

  test("removes a screen's data from the cloud when it becomes too large", async () => {
    await launch([KIOSK]);
    await expect.poll(() => snapshot('A', '1111'), LONG).toBeTruthy();
    vi.spyOn(envelopes, 'packSnapshot').mockResolvedValue(null);
    await enter('Cy');
    await expect.poll(() => snapshot('A', '1111'), LONG).toBeNull();
    const [screen] = (await desktop.call('GetEventScreens', { event_token }))!;
    expect(screen!.is_too_large_for_cloud).toBe(true);
  });

  test('sends a bib-check kiosk only the data of the requested bib', async () => {
    const kiosk = { screen_type: 'bib-check', kiosk_fields: ['race'], cloud_enabled: true };
    await launch([{ screen_token: 'K', access_code: '1111', ...kiosk }]);
    expect(await snapshot('K', '1111')).toBeNull();
    await expect.poll(() => snapshot('K', '1111', '1'), LONG).toBeTruthy();
    const viewOf = async (bib: string) =>
      (JSON.parse(await snapshot('K', '1111', bib)) as { views: { K: object } }).views.K;
    const ana = { bib: '1', name: 'Ana', race_token };
    expect(await viewOf('1')).toEqual({
      bib: '1',
      participant: ana,
      alike: [ana],
      races: [{ race_token, name: '10K' }],
      gender_mapping: expect.anything(),
    });
    expect(await viewOf('9')).toMatchObject({ bib: '9', participant: null });
  });
});
