import Database from 'better-sqlite3';
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { EventChanges, StoredPassing } from './records';
import { databaseFile, TimingDatabase } from './timingDatabase';

let folder: string;
let database: TimingDatabase;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tvk-storage-'));
  database = new TimingDatabase(folder);
});
afterEach(() => {
  database.close();
  rmSync(folder, { recursive: true });
});

const reopen = () => {
  database.close();
  database = new TimingDatabase(folder);
  return database.openEvent('E1')!;
};
const newEvent = () =>
  database.createEvent({ event_token: 'E1', company_api_token: 'C1', name: 'Spring run' });

const passing = (passing_token: string, participant_token: string | null): StoredPassing => ({
  passing_token,
  participant_token,
  race_token: null,
  checkpoint_token: 'F',
  device_token: null,
  bib: null,
  chip: null,
  timestamp: '2025-06-01T10:40:00.000',
  status: 'VALID',
  type: 'LOCAL',
});

test('loads an event exactly as it was saved', () => {
  const store = newEvent();
  const tokens = [store.nextPassingToken(), store.nextPassingToken(), store.nextPassingToken()];
  store.save({
    event: { name: 'Summer run' },
    put: {
      participants: [
        { participant_token: 'P1', bib: '12', chip: 'e12' },
        { participant_token: 'P2', bib: '40', chip: 'E40' },
      ],
      passings: tokens.map((token, index) => passing(token, index === 0 ? null : 'P1')),
    },
    values: { reset_generation: 3 },
  });
  store.save({ remove: { passings: [tokens[1]!], participants: ['P2'] } });

  for (const each of [store, reopen()]) {
    expect(each.event.name).toBe('Summer run');
    expect(each.revision).toBeGreaterThanOrEqual(store.revision);
    expect(each.value('reset_generation', 0)).toBe(3);
    expect([...each.passings.keys()]).toEqual([tokens[0], tokens[2]]);
    expect([...each.newestPassings()].map((one) => one.passing_token)).toEqual([tokens[2], tokens[0]]);
    expect([...each.newestPassings(tokens[0])].map((one) => one.passing_token)).toEqual([tokens[2]]);
    expect([...each.newestPassings(null, tokens[2])].map((one) => one.passing_token)).toEqual([tokens[0]]);
    expect([...each.passingsOf('P1').keys()]).toEqual([tokens[2]]);
    expect(each.participantByChip(' E12')?.participant_token).toBe('P1');
    expect(each.participantByBib('40')).toBeUndefined();
  }
});

test('stores chip histories in a form that the previous version accepts', () => {
  const wearers = [{ participant_token: 'P1', until: '2025-06-01T10:40:00.000' }];
  const store = newEvent();
  store.save({ put: { chipHistories: ['A', 'B'].map((chip) => ({ chip, wearers })) } });
  store.save({ remove: { chipHistories: ['A'] } });
  const file = new Database(databaseFile(folder), { readonly: true });
  expect(file.prepare('SELECT DISTINCT kind FROM records').pluck().all()).toEqual(['values']);
  file.close();
  expect([...reopen().chipHistories.values()]).toEqual([{ chip: 'B', wearers }]);
});

test('never reuses the token of a deleted passing', () => {
  const store = newEvent();
  const token = store.nextPassingToken();
  store.save({ put: { passings: [passing(token, null)] } });
  store.save({ remove: { passings: [token] } });
  const next = reopen().nextPassingToken();
  expect(next > token && next.length === token.length).toBe(true);
});

test('swaps the bibs and chips of two participants in a single save', () => {
  const store = newEvent();
  const token = store.nextPassingToken();
  store.save({
    put: {
      participants: [
        { participant_token: 'P1', bib: '12', chip: 'E12' },
        { participant_token: 'P2', bib: '40', chip: 'E40' },
      ],
      passings: [passing(token, 'P1')],
    },
  });
  store.save({
    put: {
      participants: [
        { participant_token: 'P1', bib: '40', chip: 'E40' },
        { participant_token: 'P2', bib: '12', chip: 'E12' },
      ],
      passings: [passing(token, 'P2')],
    },
  });
  for (const number of ['12', '40']) {
    const owner = store.participantByBib(number);
    expect(owner?.participant_token).toBe(number === '12' ? 'P2' : 'P1');
    expect(store.participantByChip(`E${number}`)).toBe(owner);
  }
  expect(store.passingsOf('P1').size).toBe(0);
  expect([...store.passingsOf('P2').keys()]).toEqual([token]);
});

test('swaps the chips of two rows in the chip-to-bib table', () => {
  const store = newEvent();
  const row = (id: string, chip_code: string) => ({ id, chip_code, bib: id });
  store.save({ put: { chipReferences: [row('1', 'A'), row('2', 'B')] } });
  store.save({ put: { chipReferences: [row('1', 'B'), row('2', 'A')] } });
  expect(['A', 'B'].map((chip) => store.referenceOfChip(chip)?.bib)).toEqual(['2', '1']);
  store.save({ remove: { chipReferences: ['1'] } });
  expect(['A', 'B'].map((chip) => store.referenceOfChip(chip)?.bib)).toEqual(['2', undefined]);
});

test('leaves the event unchanged if saving fails', () => {
  const store = newEvent();
  const { revision } = store;
  const circular: Record<string, unknown> = {};
  circular.self = circular;
  expect(() => store.save({ event: { name: 'Lost' }, values: { circular } })).toThrow();
  expect([store.event.name, store.revision]).toEqual(['Spring run', revision]);
  expect(reopen().event.name).toBe('Spring run');
});

const LARGE = { event_token: 'E2', company_api_token: 'C1', name: 'Marathon' };
function* steps(beforeLast: () => void): Generator<EventChanges> {
  for (const index of [1, 2, 3]) {
    if (index === 3) beforeLast();
    const participants = [{ participant_token: `P${index}`, bib: String(index) }];
    yield { put: { participants, passings: [passing(`100000000000000${index}`, `P${index}`)] } };
  }
}
const names = () => database.eventsOf('C1').map(({ name }) => name);

test('shows a new event only when it is completely stored', async () => {
  const store = newEvent();
  const adding = database.addEvent(
    LARGE,
    steps(() => expect(store.event.name).toBe('Read meanwhile')),
  );
  expect([names(), database.openEvent('E2')]).toEqual([['Spring run'], undefined]);
  setImmediate(() => store.save({ event: { name: 'Read meanwhile' } }));
  await adding;
  expect(names()).toEqual(['Read meanwhile', 'Marathon']);
  await Promise.all([database.prepareEvent('E2'), database.prepareEvent('E2')]);
  const added = database.openEvent('E2')!;
  expect([added.participants.size, added.passingsOf('P3').size]).toEqual([3, 1]);
});

test('removes a partly stored event after a power cut', async () => {
  const fails = () => {
    throw new Error('The disk is full.');
  };
  await expect(database.addEvent(LARGE, steps(fails))).rejects.toThrow('full');
  // After a power cut, the files would look like this copy.
  const copy = join(folder, 'copy');
  const cut = () => cpSync(join(folder, 'events'), join(copy, 'events'), { recursive: true });
  await database.addEvent(LARGE, steps(cut));
  database.close();
  const rows = () => {
    const file = new Database(databaseFile(copy));
    const count = (table: string) => file.prepare(`SELECT count(*) FROM ${table}`).pluck().get();
    const counts = ['events', 'records', 'passings'].map(count);
    file.close();
    return counts;
  };
  expect(rows()).toEqual([1, 2, 2]);
  new TimingDatabase(copy).close();
  expect(rows()).toEqual([0, 0, 0]);
  database = new TimingDatabase(folder);
  await database.deleteEvent(database.openEvent('E2')!);
  expect(names()).toEqual([]);
});

test('keeps an event if deleting it from the disk fails', () => {
  const store = newEvent();
  const file = new Database(databaseFile(folder));
  file.exec(`CREATE TRIGGER refuse BEFORE UPDATE ON events BEGIN SELECT RAISE(ABORT, 'full'); END`);
  file.close();
  // `deleteEvent` throws immediately, so the deletion is never announced.
  expect(() => database.deleteEvent(store)).toThrow('full');
  expect([database.openEvent('E1'), names()]).toEqual([store, ['Spring run']]);
});

test('returns the same event object while the event is still being loaded', async () => {
  const store = newEvent();
  const participants = Array.from({ length: 1000 }, (_, index) => ({ participant_token: `P${index}` }));
  store.save({ put: { participants } });
  database.close();
  database = new TimingDatabase(folder);
  const prepared = database.prepareEvent('E1');
  const opened = database.openEvent('E1')!;
  opened.save({ event: { name: 'Summer run' } });
  await prepared;
  expect(database.openEvent('E1')).toBe(opened);
  expect([opened.participants.size, opened.event.name]).toEqual([1000, 'Summer run']);
});

test('keeps the operator’s event in memory while remote clients open other events', async () => {
  setFlagsFromString('--expose-gc');
  const clearMemory = runInNewContext('gc') as () => void;
  for (const event_token of ['E1', 'E2', 'E3', 'E4']) {
    database.createEvent({ event_token, company_api_token: 'C1', name: event_token });
  }
  await database.prepareEvent('E1');
  const opened = new WeakRef(database.openEvent('E1')!);
  for (const event_token of ['E2', 'E3', 'E4']) await database.prepareEvent(event_token, true);
  // After a weak reference has been read, its object stays alive until the next turn of the event loop.
  await new Promise((resolve) => setImmediate(resolve));
  clearMemory();
  expect(opened.deref()?.token).toBe('E1');
});
