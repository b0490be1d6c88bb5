/*
 * Checks how much of the stored data survives when files are damaged, and what is reported. Before
 * each test, a temporary folder gets a database with one event, which is closed again so that the
 * test can change the file directly. Reopening it through `open` then shows which records can
 * still be read, and collects the reports in `damages`. Each test ends with an open database,
 * which the cleanup closes before it deletes the folder.
 */
import Database from 'better-sqlite3';
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmdirSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startTestBackend } from '../testing/testBackend';
import type { Damage } from './damage';
import { ProfileRecords } from './profileRecords';
import type { StoredPassing } from './records';
import { databaseFile, TimingDatabase } from './timingDatabase';

/**
 * Enough to fill many pages of the file, so that a single damaged page costs less than a tenth of
 * the passings.
 */
const PASSINGS = 2000;

let folder: string;
let database: TimingDatabase;
let damages: Damage[];

/**
 * Replaces the shared `database` but keeps earlier reports, so `damages` covers all openings
 * within a test.
 */
const open = () => (database = new TimingDatabase(folder, undefined, (damage) => damages.push(damage)));

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tvk-damage-'));
  damages = [];
  const store = open().createEvent({ event_token: 'E1', company_api_token: 'C1', name: 'Spring run' });
  const passings = Array.from({ length: PASSINGS }, (_, index) => ({
    passing_token: store.nextPassingToken(),
    timestamp: '2025-06-01T10:40:00.000',
    bib: `bib ${index}`,
    status: 'VALID',
    type: 'LOCAL',
  }));
  const participants = ['1', '2'].map((bib) => ({ participant_token: `P${bib}`, bib }));
  store.save({
    put: { participants, passings: passings as StoredPassing[] },
    values: { reset_generation: 3 },
  });
  database.close();
});
afterEach(() => {
  database.close();
  rmSync(folder, { recursive: true });
});

it('skips damaged records without deleting them from the file', () => {
  const file = new Database(databaseFile(folder));
  // The three changes fail different checks. This one breaks the JSON, the next leaves valid JSON
  // with an unreadable timestamp, and the last makes the participant's token differ from its key.
  // The quotes keep "bib 70" from matching too.
  file.exec(`UPDATE passings SET record = replace(record, '"bib 7"', '####') WHERE record LIKE '%"bib 7"%'`);
  file.exec(`UPDATE passings SET record = replace(record, '10:40', '##:##') WHERE record LIKE '%"bib 8"%'`);
  file.exec(`UPDATE records SET record = replace(record, 'P1', '##') WHERE key = 'P1'`);
  file.close();

  const store = open().openEvent('E1')!;
  expect([store.passings.size, [...store.participants.keys()]]).toEqual([PASSINGS - 2, ['P2']]);
  expect(store.value('reset_generation', 0)).toBe(3);
  expect(damages).toEqual([{ file: databaseFile(folder), records: 3, event: 'Spring run' }]);
  store.save({ event: { name: 'Summer run' } });
  database.close();
  // The skipped records are counted again after a save, which shows that saving has not removed
  // them.
  expect(open().openEvent('E1')!.unreadable).toBe(3);
});

it('lists the other events if the settings of one event are damaged', () => {
  open().createEvent({ event_token: 'E2', company_api_token: 'C1', name: 'Summer run' });
  database.close();
  const file = new Database(databaseFile(folder));
  file.exec(`UPDATE events SET record = '####' WHERE event_token = 'E1'`);
  file.close();
  expect(open().eventsOf('C1')).toMatchObject([{ event_token: 'E2' }]);
  expect(damages).toHaveLength(1);
});

/**
 * Overwrites the whole 4096-byte page that contains the first occurrence of the text. An offset of
 * 10,000 lies in the page from 8192 to 12,287. The database must be closed, because the entire
 * file is written back.
 */
function damagePageOf(text: string) {
  const content = readFileSync(databaseFile(folder));
  const page = 4096 * Math.floor(content.indexOf(text) / 4096);
  writeFileSync(databaseFile(folder), content.fill('#', page, page + 4096));
}

it('reads all records outside a damaged page of the file', () => {
  damagePageOf('"bib 1000"');
  const store = open().openEvent('E1')!;
  expect(store.passings.size).toBeGreaterThan(PASSINGS * 0.9);
  expect(store.passings.size).toBeLessThan(PASSINGS);
  database.close();
  // Opening the file again must not lose further passings or, as the next check shows, report the
  // damage a second time.
  expect(open().openEvent('E1')!.passings.size).toBe(store.passings.size);
  expect(damages).toMatchObject([{ event: 'Spring run' }]);
});

it('opens the other events if a damaged event was only partly deleted', () => {
  open().createEvent({ event_token: 'E2', company_api_token: 'C1', name: 'Summer run' });
  database.close();
  const file = new Database(databaseFile(folder));
  file.exec(`UPDATE events SET is_whole = 0 WHERE event_token = 'E1'`);
  file.close();
  damagePageOf('"bib 1000"');
  expect(open().eventsOf('C1')).toMatchObject([{ event_token: 'E2' }]);
  database.close();
  const rebuilt = new Database(databaseFile(folder));
  expect(rebuilt.prepare('SELECT count(*) FROM passing_tokens').pluck().get()).toBe(1);
  rebuilt.close();
  open();
});

it('stores new readings even if a page of the file is damaged', () => {
  // Each round starts from this intact content, so neither the damage nor the records saved in
  // earlier rounds add up.
  const sound = readFileSync(databaseFile(folder));
  // If one of the first pages is damaged, SQLite finds nothing in the file.
  const pages = Array.from({ length: sound.length / 4096 }, (_, index) => index).slice(3);
  // Tries pages 3 to 9, then each page whose number is divisible by 9, and the last page.
  for (const page of pages.filter((index) => index < 10 || index % 9 === 0 || index === pages.at(-1))) {
    writeFileSync(databaseFile(folder), Buffer.from(sound).fill('#', page * 4096, (page + 1) * 4096));
    const store = open().openEvent('E1')!;
    const passing_token = store.nextPassingToken();
    const reading = { passing_token, timestamp: '2025-06-01T10:50:00.000', status: 'VALID', type: 'LOCAL' };
    // P1 and P2 are saved again along with a new participant. Whether or not the damage hit them,
    // exactly three must be found afterwards.
    const participants = ['1', '2', '3'].map((bib) => ({ participant_token: `P${bib}`, bib }));
    store.save({ put: { participants, passings: [reading as StoredPassing] } });
    database.close();
    const again = open().openEvent('E1')!;
    // The page number is part of the comparison only so that a failure shows which page caused it.
    expect([page, again.participants.size, again.passings.has(passing_token)]).toEqual([page, 3, true]);
    database.close();
  }
  open();
});

// The first case keeps the beginning of the file and ends within its fifth page. The second leaves
// nothing that SQLite recognizes as a database.
it.each([
  { name: 'cut', damage: (file: string) => truncateSync(file, 20_000) },
  { name: 'overwritten', damage: (file: string) => writeFileSync(file, 'x'.repeat(20_000)) },
])('keeps a copy of a database file that was $name', ({ damage }) => {
  damage(databaseFile(folder));
  expect(open().eventCount()).toBe(0);
  const [kept] = damages;
  // The report names the copy that was kept, not the new database that took its place.
  expect(readFileSync(kept!.file)).toHaveLength(20_000);
});

it("restores the damaged record of the profile's owner from its backup copy", () => {
  // Creates a new instance for each call, so the record has to come from the disk and not from an
  // earlier instance.
  const records = () => new ProfileRecords(folder, (found) => damages.push(found));
  records().write('user_info', { email: 'ada@example.org' });
  // The second round fails if the first restoration used up or spoiled the backup copy.
  for (const _time of ['once', 'again']) {
    writeFileSync(join(folder, 'storage/user_info.json'), '{"key": "user_i');
    expect(records().read('user_info')).toEqual({ email: 'ada@example.org' });
  }
  expect(damages).toEqual([]);
  open();
});

it('keeps the backup copy until the damaged record has been restored', () => {
  const storage = join(folder, 'storage');
  const records = new ProfileRecords(folder);
  records.write('user_info', { email: 'ada@example.org' });
  writeFileSync(join(storage, 'user_info.json'), '');
  // A folder with the name of the temporary file makes the restoring write fail. Once it is gone,
  // the next read must still find the backup copy.
  mkdirSync(join(storage, 'user_info.json.tmp'));
  expect(() => records.read('user_info')).toThrow();
  rmdirSync(join(storage, 'user_info.json.tmp'));
  expect(records.read('user_info')).toEqual({ email: 'ada@example.org' });
  open();
});

it('starts even if a non-essential record is damaged', async () => {
  open();
  const backend = await startTestBackend();
  const storage = join(backend.dataFolder, 'storage');
  // An empty file is not valid JSON, so the record counts as damaged.
  writeFileSync(join(storage, 'signed_out.json'), '');
  await backend.restart();
  expect(await backend.call('GetCompanyEvents', { company_api_token: 'COMPANY1' })).toEqual([]);
  expect(readdirSync(storage).filter((name) => name.includes('damaged'))).toHaveLength(1);
  await backend.stop();

  const records = new ProfileRecords(folder, (found) => damages.push(found));
  // This record was never written properly, so there is no backup copy. It is read as null and
  // reported.
  writeFileSync(join(folder, 'storage/user_pool_keys.json'), '{"key": "user_p');
  expect(records.read('user_pool_keys')).toBeNull();
  expect(damages).toHaveLength(1);
});
