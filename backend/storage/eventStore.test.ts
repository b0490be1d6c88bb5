import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { StoredPassing } from './records';
import { TimingDatabase } from './timingDatabase';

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

test('a reopened event equals the one that was saved', () => {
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

test('the token of a deleted passing is never given again', () => {
  const store = newEvent();
  const token = store.nextPassingToken();
  store.save({ put: { passings: [passing(token, null)] } });
  store.save({ remove: { passings: [token] } });
  const next = reopen().nextPassingToken();
  expect(next > token && next.length === token.length).toBe(true);
});

test('participants can exchange bibs, and passings their owners, in one step', () => {
  const store = newEvent();
  const token = store.nextPassingToken();
  store.save({
    put: {
      participants: [
        { participant_token: 'P1', bib: '12' },
        { participant_token: 'P2', bib: '40' },
      ],
      passings: [passing(token, 'P1')],
    },
  });
  store.save({
    put: {
      participants: [
        { participant_token: 'P1', bib: '40' },
        { participant_token: 'P2', bib: '12' },
      ],
      passings: [passing(token, 'P2')],
    },
  });
  expect(store.participantByBib('12')?.participant_token).toBe('P2');
  expect(store.participantByBib('40')?.participant_token).toBe('P1');
  expect(store.passingsOf('P1').size).toBe(0);
  expect([...store.passingsOf('P2').keys()]).toEqual([token]);
});

test('a step that fails changes nothing, on the disk or in memory', () => {
  const store = newEvent();
  const { revision } = store;
  const circular: Record<string, unknown> = {};
  circular.self = circular;
  expect(() => store.save({ event: { name: 'Lost' }, values: { circular } })).toThrow();
  expect([store.event.name, store.revision]).toEqual(['Spring run', revision]);
  expect(reopen().event.name).toBe('Spring run');
});
