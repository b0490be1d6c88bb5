import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend } from '../testing/testBackend';
import { wearerNow } from '../timing/readingOwner';

async function startDay() {
  const backend = await startTestBackend();
  onTestFinished(() => backend.stop());
  const day = await createRaceDay(backend, CLASSICAL, [
    { bib: '1', participant_token: 'ana', name: 'Ana', lastname: 'de la Peña' },
    { bib: '2', participant_token: 'bo' },
  ]);
  const { event_token } = day;
  const referencesOf = (rows: string[]) =>
    rows.map((row) => ({ chip_code: row.split('=')[0], bib: row.split('=')[1] }));
  const apply = (operation: string, rows: string[], more: object = {}) => {
    const references = referencesOf(rows);
    return backend.call('ApplyChipBibReferenceMutation', { event_token, operation, references, ...more });
  };
  const warningsAbout = (rows: string[]) =>
    backend.call('GetChipBibReferenceWarnings', { event_token, references: referencesOf(rows) });
  const page = (more: object = {}) => backend.call('GetChipBibReferenceTablePage', { event_token, ...more });
  const table = async (more?: object) =>
    (await page(more)).items!.map(({ chip_code, bib }) => `${chip_code}=${bib}`);
  const owners = () =>
    [...day.store.passings.values()]
      .filter(({ chip }) => chip)
      .map(({ participant_token }) => participant_token);
  return { backend, day, event_token, warningsAbout, apply, page, table, owners };
}

test('notifies pages of every change to the table', async () => {
  const { backend, day, event_token, apply, page, table } = await startDay();
  const news = await backend.subscribe('EventConfigurationUpdated', { event_token });
  expect(await apply('REPLACE', [' a1 =1', 'A2=1', 'B=99', 'A2=1'])).toMatchObject({
    success: true,
    preview: { reference_count_before: 0, reference_count_after: 3 },
  });
  await expect.poll(() => news.received[0]?.changed_fields).toContain('chip_bib_reference_count');
  expect(await day.call('GetChipBibReferenceSummary')).toMatchObject({
    rows: 3,
    matched_count: 2,
    loaded: true,
  });
  expect(await day.call('GetChipBibReferencesByBib', { bib: '1' })).toHaveLength(2);

  const { revision } = day.store;
  await apply('REPLACE', ['a1=1', 'A2=1', 'B=99']);
  expect(day.store.revision).toBe(revision);

  expect((await apply('UPSERT', ['A1=2', 'C=3'])).preview?.warnings).toHaveLength(1);
  const [, second, third] = (await page()).items!;
  await apply('UPSERT', [], { references: [{ id: second!.id, chip_code: 'A9', bib: '1' }] });
  await apply('DELETE', [], { reference_ids: [third!.id] });
  expect(await table()).toEqual(['A1=2', 'A9=1', 'C=3']);
  expect(await table({ search: 'a', offset: 1, limit: 5 })).toEqual(['A9=1']);

  await apply('REPLACE', []);
  expect(day.store.event).toMatchObject({ chip_bib_reference_loaded: false, chip_bib_reference_count: 0 });
});

test('a chip in the table does not count for a participant who wears a spare chip', async () => {
  const { backend, day, event_token, apply } = await startDay();
  await apply('REPLACE', ['A=1', 'B=2']);
  const linked = async () =>
    (await backend.call('GetChipBibReferencesByBib', { event_token, bib: '1' })).map((row) => row.chip_code);
  for (const [chip, chips] of [
    ['spare', []],
    ['', ['A']],
    ['spare', []],
    ['A', ['A']],
  ] as const) {
    await day.call('SaveParticipantInfo', { participant: { participant_token: 'ana', chip } });
    expect(await linked()).toEqual(chips);
  }
});

test('refuses to give a participant a chip that the table assigns to someone else', async () => {
  const { day, apply } = await startDay();
  await apply('REPLACE', ['A=1', 'B=2']);
  const write = (participant_token: string, chip: string) =>
    day.call('SaveParticipantInfo', { participant: { participant_token, chip } });
  await expect(write('ana', 'B')).rejects.toThrow('bib "2"');
  const late = { name: 'Eva', bib: '3', chip: 'b' };
  await expect(day.call('NewParticipant', { participant: late })).rejects.toThrow('bib "2"');
  expect(await day.call('NewParticipantsFromList', { participants: [late] })).toContain('TAKEN_CHIP');
  await write('bo', 'none');
  expect(await write('ana', 'B')).toBe('SUCCESS');
});

test('an upload warns if it reassigns a chip that the operator gave to a participant', async () => {
  const { day, warningsAbout, apply, owners } = await startDay();
  const write = (participant_token: string, chip: string) =>
    day.call('SaveParticipantInfo', { participant: { participant_token, chip } });
  const upload = async (...rows: string[]) => {
    const warnings = await warningsAbout(rows);
    expect((await apply('REPLACE', rows)).preview?.warnings).toEqual(warnings);
    return warnings;
  };
  const remove = async (chip: string) =>
    (await apply('DELETE', [], { reference_ids: [day.store.referenceOfChip(chip)!.id] })).preview?.warnings;
  const listed = [{ bib: '3', chip: 'L' }, { bib: '4' }];
  await day.call('NewParticipantsFromList', { race_token: 'R', participants: listed });
  await day.call('NewParticipant', { participant: { name: 'Eva', bib: '9' } });
  await write('ana', 'B');
  await write('bo', 'C');

  expect(await upload('B=1', 'C=2', 'L=4')).toEqual([]);
  const taken = [expect.stringContaining('"b (1 → 3), C (2 → 4)"')];
  expect(await upload('b=3', 'C=4')).toEqual(taken);
  expect(await upload('b=3', 'C=4')).toEqual(taken);
  await day.read('B S 10:00:05');
  expect(await remove('B')).toEqual([expect.stringContaining('"C (2 → 4)"')]);
  expect(await remove('C')).toEqual([]);
  expect(owners()).toEqual(['ana']);

  await upload('D=2');
  await write('bo', 'none');
  await write('ana', 'D');
  expect(await upload('D=2', 'L=3')).toEqual([]);
  expect(await upload('D=4')).toEqual([expect.stringContaining('"D (1 → 4)"')]);
  await upload();
  expect(await upload('D=9')).toEqual([expect.stringContaining('"Race" is still open')]);
});

test('stores nothing if one row is invalid', async () => {
  const { apply, page, table } = await startDay();
  await apply('REPLACE', ['A=1', 'B=2']);
  const { success, preview } = await apply('REPLACE', ['C=1', '=2', 'D= ', 'c=2', `${'E'.repeat(200)}=1`]);
  expect(success).toBe(false);
  expect(preview?.errors?.map(({ row_index, code }) => `${row_index} ${code}`)).toEqual([
    '1 MISSING_CHIP',
    '2 MISSING_BIB',
    '3 DUPLICATE_CHIP',
    '4 TOO_LONG',
  ]);
  const { id } = (await page()).items![0]!;
  expect((await apply('UPSERT', [], { references: [{ id, chip_code: 'b', bib: '1' }] })).success).toBe(false);
  expect((await apply('DELETE', [], { reference_ids: [id, 'gone'] })).success).toBe(false);
  expect(await table()).toEqual(['A=1', 'B=2']);
});

test("the table takes precedence over a participant's own chip", async () => {
  const { day, apply, owners } = await startDay();
  await day.read('X S 10:00:01');
  await apply('REPLACE', ['E1=2', 'X=2']);
  await day.read('E1 S 10:00:05', 'E2 M 10:20:00');
  expect(owners()).toEqual(['bo', 'bo', 'bo']);
  expect((await apply('UPSERT', ['X=1'])).reprocessed_passings_count).toBe(1);
  expect(owners()).toEqual(['ana', 'bo', 'bo']);
  const again = await apply('UPSERT', ['X=2'], { reprocess_affected_passings: true });
  expect(again.reprocessed_passings_count).toBe(1);
  expect(owners().at(-1)).toBe('bo');
});

test('reports the listed chips whose readings the table gives to other bibs', async () => {
  const { backend, day, event_token, apply } = await startDay();
  await apply('REPLACE', ['A=1', 'B=2', 'C=3', 'D=4', 'E=9']);
  await day.call('SaveParticipantInfo', { participant: { participant_token: 'bo', chip: 'spare' } });
  const list = { 1: 'B', 2: 'E', 3: '', 4: 'D', 5: 'c', 6: 'A' };
  const participants = Object.entries(list).map(([bib, chip]) => ({ bib, chip }));
  const listed = participants.map(({ bib, chip }) => ({ bib, chip_code: chip }));
  expect(await backend.call('GetListedChipsOfOtherBibs', { event_token, listed })).toEqual([
    'c (5 → 3)',
    'A (6 → 1)',
  ]);

  await day.call('NewParticipantsFromList', { race_token: 'R', participants });
  const wearers = ['A', 'B', 'C', 'D', 'E'].map((chip) => `${chip} ${wearerNow(day.store, chip)?.bib}`);
  expect(wearers).toEqual(['A 1', 'B 1', 'C 3', 'D 4', 'E 2']);
});

test('an imported event keeps its reference table', async () => {
  const { backend, day, apply, table } = await startDay();
  await apply('REPLACE', ['A=1', 'B=2']);
  const file_path = join(backend.dataFolder, 'copy.tar.gz');
  await day.call('ExportEventToFile', { file_path });
  const event_token = (await backend.call('ImportEventFromFile', { file_path })).event_token!;

  expect(await table({ event_token })).toEqual(['A=1', 'B=2']);
  expect(await backend.call('GetEventConfiguration', { event_token })).toMatchObject({
    chip_bib_reference_loaded: true,
    chip_bib_reference_count: 2,
  });
  await backend.call('AddPassingsFromListV2', {
    event_token,
    passings: [{ chip: 'b', timestamp: at('10:00:05') }],
  });
  expect(await backend.call('GetPassingsFeed', { event_token })).toMatchObject([{ bib: '2' }]);
});

test('importing a backup file again adds no passings', async () => {
  const { day, owners } = await startDay();
  for (const [device_token, checkpoints, stored] of [
    ['bkp1', ['S'], 1],
    ['bkp2', ['S'], 1],
    ['bkp3', ['M', 'F'], 2],
    ['bkp4', ['F', 'M'], 2],
  ] as const) {
    await day.call('AddFileDevice', { device_token, device: { device_interface: 'FILE', checkpoints } });
    await day.call('AddPassingsFromListV2', {
      passings: [{ chip: 'E1', timestamp: `${at('10:00:05')}Z`, device_token }],
    });
    expect(owners()).toHaveLength(stored);
  }
});

test.each([
  ['both names in one column', 'Ana De La Peña', '', 'Ana', 'de la Peña'],
  ['the full name of another person', 'Carla Gómez', '', 'Carla Gómez', null],
  ['first names only', 'Anna', '', 'Anna', 'de la Peña'],
  ['no last name for this participant', 'Ana María', null, 'Ana María', 'de la Peña'],
])(
  'imports the right first and last name from a list with %s',
  async (_case, name, lastname, storedName, storedLastname) => {
    const { day } = await startDay();
    await day.call('NewParticipantsFromList', { participants: [{ bib: '1', name, lastname }] });
    const stored = day.store.participantByBib('1');
    expect([stored?.name, stored?.lastname ?? null]).toEqual([storedName, storedLastname]);
  },
);
