/*
 * Checks the import of passings from raw text to sorted results: timestamp parsing, custom lists
 * with matched columns, the device formats and the bounce filter. The two helpers build a file in
 * memory and run it through readDeviceFiles, so the device cases cover the same path as a real
 * import.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { readFileTable } from '../../ui/files/fileTable';
import { PASSINGS_FILE_FORMATS, readDeviceFiles } from './deviceFiles';
import { buildPassingListPassings, timestampReader } from './passingList';

/**
 * Lines are joined with Windows line ends, so the readers must cope with the carriage return.
 */
const file = (lines: string[]) => new File([lines.join('\r\n')], 'mat');
const read = (type: string, lines: string[], bounce = 0) =>
  readDeviceFiles(
    PASSINGS_FILE_FORMATS.find((format) => format.type === type)!,
    [file(lines)],
    bounce,
  );

it.each([
  ['01/05/202410:15:30', '', 'dd/MM/yyyy', 'HH:mm:ss', '2024-05-01T10:15:30.000Z'],
  ['2024-05-01T10:15:30+02:00', 'T', 'yyyy-MM-dd', 'HH:mm:ss', '2024-05-01T10:15:30.000Z'],
  ['2024-05-01 10 15 30 x', ' ', 'yyyy-MM-dd', 'HH mm ss', '2024-05-01T10:15:30.000Z'],
  ['20240501;101530250', ';', 'yyyyMMdd', 'HHmmssSSS', '2024-05-01T10:15:30.250Z'],
  ['1.5.2024;9:15:30.25', ';', 'dd.MM.yyyy', 'HH:mm:ss.SSS', '2024-05-01T09:15:30.250Z'],
  ['2024-03-31 02:30:00', ' ', 'yyyy-MM-dd', 'HH:mm:ss', '2024-03-31T02:30:00.000Z'],
  ['2024-02-30 10:15:30', ' ', 'yyyy-MM-dd', 'HH:mm:ss', ''],
  ['2024-05-01 25:15:30', ' ', 'yyyy-MM-dd', 'HH:mm:ss', ''],
])('ignores the time zone of a timestamp: %s', (text, separator, date, time, expected) => {
  // In this zone clocks jumped from 02:00 to 03:00 on 2024-03-31, so 02:30 did not exist. The case
  // for that time would fail if the parser used local time.
  vi.stubEnv('TZ', 'Europe/Madrid');
  onTestFinished(() => void vi.unstubAllEnvs());
  expect(timestampReader({ date, time })(text, separator)).toBe(expected);
});

it('sorts the passings of a list by time', async () => {
  // The table is read without headers, so the matching below refers to columns by index. E2 has
  // the incomplete date 2024 and accounts for the single problem.
  const table = await readFileTable(
    [file(['E1;01/05/2024;10:15:30', 'E2;2024;10:00:00', 'E3;01/05/2024;10:00:00'])],
    false,
  );
  const matching = new Map([
    ['0', 'chip'],
    ['1', 'date'],
    ['2', 'time'],
  ]);
  expect(
    await buildPassingListPassings(table, matching, { date: 'dd/MM/yyyy', time: 'HH:mm:ss' }),
  ).toMatchObject({
    passings: [{ chip: 'E3' }, { chip: 'E1', bib: '', timestamp: '2024-05-01T10:15:30.000Z' }],
    problems: [{ count: 1 }],
  });
});

it.each([
  [
    'DRELIX',
    [
      '{"tagStr":"","epc":"E2","timestamp":"2024-05-01;10:15:30.250"}',
      '',
      '{"tagStr":"E3","timestamp":"2024-05-01T10:15:30.250"}',
    ],
    ['E2 null'],
  ],
  [
    'ZENTRO5',
    [
      '17;E200;A1;2024-05-01;10:15:30.250;x;y;E9',
      '18;;A1;2024-05-01;10:15:30.250;x;y;E9',
      '19;E;A;2024-05-01;10:15:30.250;x;y',
    ],
    ['E200A1 null', 'E9 null'],
  ],
  ['FEIBOT', ['"E1:2024-05-01_10:15:30.250",4,x', 'E2:2024-13-01_10:15:30.250'], ['E1 null']],
  [
    'CLOUD_DEVICE',
    [
      'num_passing,chip,bib,participant_id,timestamp',
      '1,,7,P7,2024-05-01T10:15:30.250Z',
      ',E1,,,2024-05-01T10:15:30.250Z',
    ],
    ['P7 7'],
  ],
  ['CHRONEL', ['1;;7;2024-05-01;10:15:30.250;;;;;;;', '2;;;2024-05-01;10:15:30.250;;;;;;;'], ['null 7']],
])('imports all valid lines of a %s file', async (type, lines, expected) => {
  const { passings, problems } = await read(type, lines);
  expect(passings.map(({ chip, bib }) => `${chip} ${bib}`)).toEqual(expected);
  expect(passings[0]?.timestamp).toBe('2024-05-01T10:15:30.250Z');
  // The cases contain exactly one invalid line each. The blank line in the first case must not
  // raise the count.
  expect(problems).toMatchObject([{ count: 1 }]);
});

it('measures the bounce time from the last reading that was kept', async () => {
  // The times are out of order and the chip alternates between "E1 " and "e1", so sorting,
  // trimming and case folding are all needed for the expected result.
  const lines = ['15.000', '00.000', '05.000', '09.999', '10.000'].map(
    (time, index) => `${index % 2 ? 'e1' : 'E1 '}:2024-05-01_10:00:${time}`,
  );
  // 10.000 is kept because it is 10 seconds after 00.000, although 09.999 came just before it.
  // 15.000 is dropped, being 5 seconds after 10.000.
  expect((await read('FEIBOT', lines, 10)).passings.map(({ timestamp }) => timestamp.slice(17, 19))).toEqual([
    '00',
    '10',
  ]);
  expect((await read('FEIBOT', lines, 0)).passings).toHaveLength(5);
});
