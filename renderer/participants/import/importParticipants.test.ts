import i18next from 'i18next';
import { beforeAll, expect, it } from 'vitest';
import { loadTranslationResources } from '../../shell/i18n/translationResources';
import { columnTargets, detectDateFormat, FROM_FILE, matchColumns, matchingProblem } from './columnTargets';
import {
  buildImportParticipants,
  repeatedChips,
  reviewFigures,
  unknownGenders,
  unknownGroups,
} from './importParticipants';

beforeAll(async () => {
  await i18next.init({ lng: 'en', resources: await loadTranslationResources(), showSupportNotice: false });
});

const tableOf = (columns: string[], rows: string[][]) => ({ columns, rows, problems: [] });

it('matches columns to fields by their headers', () => {
  const columns = ['Dorsal', 'Number', 'First Name', 'E-mail', 'Categoría', 'Race', 'Club'];
  const chosen = new Map([['Club', 'ignore']]);
  expect([...matchColumns(columns, chosen, null).values()]).toEqual(['bib', 'name', 'email']);
  expect(matchColumns(columns, chosen, FROM_FILE).get('Race')).toBe('race');
});

it.each([
  [['20050312'], 'yyyyMMdd'],
  [['1990-03-04'], 'yyyy-MM-dd'],
  [['', '01/02/1990'], 'dd/MM/yyyy'],
  [['01/02/1990', '02/13/1990'], 'MM/dd/yyyy'],
  [['1/2/1990'], null],
])('detects the date format of the birth dates %j: %s', (cells, pattern) => {
  expect(
    detectDateFormat(
      tableOf(
        ['b'],
        cells.map((cell) => [cell]),
      ),
      new Map([['b', 'dob']]),
      2026,
    ),
  ).toBe(pattern);
});

it.each([
  [['name'], null, 'BIB identification'],
  [['bib'], null, 'plus one'],
  [['bib', 'name'], FROM_FILE, 'Race column'],
  [['bib', 'dob'], null, 'date format'],
])('refuses an import if a required column or setting is missing: %j', (targets, raceChoice, text) => {
  expect(matchingProblem(new Map(targets.map((target) => [target, target])), raceChoice, null)).toContain(
    text,
  );
});

it('normalizes the imported rows', async () => {
  const columns = [
    'bib',
    'name',
    'gender',
    'dob',
    'yob',
    'telephone',
    'race',
    'city',
    'custom:city',
    'age_group',
  ];
  const rows = [
    [' 12', "'=ana  MARÍA", 'woman', '1990-02-13', '1990', '34 600 111 222', '10K', 'vigo', 'own', 'W40  '],
    ['12', 'Twice', '', '13/02/1990', '19900213', '600111222', 'Other', '', '', ''],
    ['  ', 'Nobody', '', '', '', '', '', '', '', ''],
  ];
  const list = await buildImportParticipants(tableOf(columns, rows), {
    matching: new Map(columns.map((column) => [column, column])),
    dateFormat: 'yyyy-MM-dd',
    races: [{ race_token: 'R', name: 'Ten', aliases: 'short, 10 k' }],
    event: { gender_mapping: { value_for_female: 'F,woman' } },
  });
  expect(list.unique).toMatchObject([
    {
      bib: '12',
      name: '=ana María',
      gender: 'F',
      dob: '1990-02-13',
      yob: 1990,
      telephone: '+34600111222',
      race_token: 'R',
      city: 'Vigo',
      age_group: 'W40',
      custom_fields: [{ field_name: 'city', value: 'own' }],
    },
  ]);
  expect([list.duplicated, list.withoutBib]).toEqual([['12'], 1]);
  expect(list.participants[1]?.input).toMatchObject({ dob: null, yob: null, race_token: null });
  expect(reviewFigures(list.participants)).toMatchObject({
    phoneCount: 1,
    normalizedPhones: 1,
    unreadBirths: 1,
    unreadYears: 1,
    withoutRace: 1,
  });
});

it('imports every column that the operator can match', async () => {
  const targets = columnTargets(FROM_FILE, [], String).map(({ value }) => value);
  const special: Record<string, string> = {
    individual_start_time: '10:00:00',
    dob: '1990-02-13',
    yob: '1990',
    country: 'ES',
    email: 'ana@example.org',
    telephone: '+34600111222',
  };
  const list = await buildImportParticipants(
    tableOf(targets, [targets.map((target) => special[target] ?? 'Ten')]),
    {
      matching: new Map(targets.map((target) => [target, target])),
      dateFormat: 'yyyy-MM-dd',
      races: [{ race_token: 'R', name: 'Ten' }],
      event: null,
    },
  );
  const read: Record<string, unknown> = { ...list.unique[0], race: list.unique[0]?.race_token };
  expect(targets.filter((target) => !read[target])).toEqual([]);
});

it("assigns each row to a race by the race's name or alias", async () => {
  const names = [
    '42K',
    '4.2K',
    '10K',
    '10K+',
    '10K мужчины',
    '10K женщины',
    'マラソン',
    'Half',
    'Relay 5',
    'Relay-5',
    'Walk',
  ];
  const races = names.map((name) => ({
    race_token: name,
    name,
    aliases: name === 'Half' ? 'media, 21-K, Walk, kids' : name === '10K' ? 'kids' : '',
  }));
  races.push(
    { race_token: 'Twin', name: 'Twin', aliases: '' },
    { race_token: 'Other', name: 'Twin', aliases: '' },
  );
  const cells: [string, string | null][] = [
    ...names.map((name): [string, string] => [name, name]),
    [' 4,2 k', '4.2K'],
    ['10k МУЖЧИНЫ', '10K мужчины'],
    ['Media', 'Half'],
    ['21 k', 'Half'],
    ['10K дети', null],
    ['2.1K', null],
    ['relay_5', null],
    ['kids', null],
    ['Twin', null],
    ['', null],
  ];
  const list = await buildImportParticipants(
    tableOf(
      ['bib', 'race'],
      cells.map(([cell], index) => [String(index + 1), cell]),
    ),
    {
      matching: new Map([
        ['bib', 'bib'],
        ['race', 'race'],
      ]),
      dateFormat: null,
      races,
      event: null,
    },
  );
  expect(list.participants.map(({ raceName }, index) => [cells[index]![0], raceName])).toEqual(cells);
});

it('imports two-digit birth years and exported lists of groups', async () => {
  const columns = ['bib', 'yob', 'group_id'];
  const rows = [
    ['1', '85', 'A, B (primary), C'],
    ['2', '05', ' Elite, women '],
    ['3', '0', 'B (primary)'],
    ['4', '1985', ''],
    ['5', '', 'A (principal), B'],
  ];
  const matching = new Map(columns.map((column) => [column, column]));
  const settings = { matching, dateFormat: null, races: [], event: null };
  const { unique } = await buildImportParticipants(tableOf(columns, rows), settings);
  expect(unique.map(({ yob, group_id, group_ids }) => [yob, group_id, group_ids])).toEqual([
    [1985, 'B', ['A', 'B', 'C']],
    [2005, 'Elite, women', undefined],
    [0, 'B (primary)', undefined],
    [1985, undefined, undefined],
    [null, 'A', ['A', 'B']],
  ]);
});

it('distinguishes an empty last name from a missing last name column', async () => {
  const lastnames = async (columns: string[]) => {
    const matching = new Map(columns.map((column) => [column, column]));
    const settings = { matching, dateFormat: null, races: [], event: null };
    const { unique } = await buildImportParticipants(tableOf(columns, [['1', 'Ana María', '']]), settings);
    return unique[0]?.lastname;
  };
  expect([await lastnames(['bib', 'name', 'lastname']), await lastnames(['bib', 'name'])]).toEqual([
    null,
    '',
  ]);
});

it('lists gender values that the event maps to neither men nor women', () => {
  const rows = ['M', 'H', ' H ', 'w', '', null].map((gender) => ({ gender }));
  expect(unknownGenders(rows, null)).toEqual(['H']);
  expect(unknownGenders(rows, { value_for_male: 'H', value_for_female: 'M' })).toEqual([]);
});

it('lists the groups that the event does not have, as the import would create them', async () => {
  const cells = [
    'wave 1',
    'Wvae 1',
    'wvae1',
    'Green cap,Wetsuit',
    'Green cap, Wetsuit',
    'Wave 1 (primary), Cap',
  ];
  const columns = ['bib', 'group_id'];
  const matching = new Map(columns.map((column) => [column, column]));
  const { unique } = await buildImportParticipants(
    tableOf(
      columns,
      ['', ...cells].map((cell, index) => [String(index + 1), cell]),
    ),
    { matching, dateFormat: null, races: [], event: null },
  );
  expect(unknownGroups(unique, [{ label: 'Wave 1' }])).toEqual(['"Wvae 1"', '"Green cap,Wetsuit"', '"Cap"']);
});

it('imports start times in spreadsheet formats', async () => {
  const columns = ['bib', 'chip', 'individual_start_time'];
  const rows = [
    ['1', 'a1', '9:30:00'],
    ['2', ' A1 ', '10:30 '],
    ['3', '-', '25:00:00'],
    ['4', '-', ''],
  ];
  const matching = new Map(columns.map((column) => [column, column]));
  const settings = { matching, dateFormat: null, races: [], event: null };
  const list = await buildImportParticipants(tableOf(columns, rows), settings);
  expect(list.unique.map(({ individual_start_time }) => individual_start_time)).toEqual([
    '09:30:00',
    '10:30:00',
    null,
    null,
  ]);
  expect(reviewFigures(list.participants).unreadStarts).toBe(1);
  expect(repeatedChips(list.unique)).toEqual(['A1']);
});
