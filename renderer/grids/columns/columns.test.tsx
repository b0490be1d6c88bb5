import { afterEach, describe, expect, it, vi } from 'vitest';
import { raceStatusColor } from '../../domain/rules/raceStatusColor';
import { darkTheme as theme } from '../../ui/theme/darkTheme';
import { drawPlainContent } from '../library/plainContent';
import { columnText, columnValue, groupingValue } from '../rows/columnValue';
import { isExcludedParticipant, positionChangeDisplay } from './cellParts';
import { getParticipantGenderColor, rankColor } from './colors';
import type { AnyColumn, ColumnFactoryOptions, GridRow } from './columnModel';
import { segmentTimesGridColumns } from './columnSets';
import * as lap from './lapColumns';
import * as participant from './participantColumns';
import * as passing from './passingColumns';
import * as result from './resultColumns';
import * as segment from './segmentColumns';

const t = ((key: string, values: Record<string, unknown> = {}) =>
  key.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]))) as never;
const options: ColumnFactoryOptions = {
  t,
  theme,
  timekeeping: 'MILLISECONDS',
  genderMapping: { value_for_female: 'F,,Mujer', value_for_male: 'M' },
  races: [{ race_token: 'r', name: 'Maratón', timing_format: 'CLASSICAL' }],
  customFields: ['Shirt Size', ' ', null],
  showReferenceChipTrace: true,
  participantChip: 'abc',
  checkpointDefinitions: [{ field: 'checkpoint_0', label: 'Km 10' }],
};

afterEach(() => void vi.unstubAllEnvs());

function drawn(column: AnyColumn, row: GridRow): HTMLElement {
  const cell = document.createElement('div');
  const content = column.renderCell?.({
    row,
    value: columnValue(column, row),
    field: column.field,
    allRows: () => [row],
  });
  expect(drawPlainContent(column.renderCell ? content : columnText(column, row), cell)).toBe(true);
  return cell;
}

const textOf = (column: AnyColumn, row: GridRow) => drawn(column, row).textContent;
const tooltips = (column: AnyColumn, row: GridRow) =>
  [...drawn(column, row).querySelectorAll<HTMLElement>('[data-tooltip]')].map((part) => part.dataset.tooltip);

describe('participant cells', () => {
  const name = participant.fullNameColumn(options);
  const shirt = participant.customFieldColumns(options)[0]!;

  it.each([
    [
      'adds an asterisk for an individual start time',
      name,
      { name: 'Ana', individual_start_time: '09:00' },
      'Ana *',
    ],
    [
      'shows a penalty after the name, in seconds',
      name,
      { name: 'Ana', penalty_or_reward_time_seconds: 30 },
      'Ana+30s',
    ],
    [
      'shows a bonus in whole seconds',
      name,
      { name: 'Ana', penalty_or_reward_time_seconds: -15.7 },
      'Ana-15s',
    ],
    [
      'shows a status as it is stored, without changing its case',
      name,
      { name: 'Ana', participant_status: 'dnf' },
      'Anadnf',
    ],
    [
      'does not show the status of a closed race',
      name,
      { name: 'Ana', participant_status: 'RACE_CLOSED' },
      'Ana',
    ],
    [
      'marks the primary group with a star',
      participant.groupIdColumn(options),
      { group_ids: ['A', 'B'], primary_group_id: 'B' },
      'A★ B',
    ],
    [
      'shows the text of a country that has no flag',
      participant.countryColumn(options),
      { country: 'Spain' },
      'Spain',
    ],
    ['shows a date with the day first', participant.dobColumn(options), { dob: '1990-05-01' }, '01.05.1990'],
    [
      'shows a gender that is not in the mapping as text',
      participant.genderColumn(options),
      { gender: 'X' },
      'X',
    ],
    ['shows a custom field', shirt, { custom_fields: '[{"field_name":"shirt_size","value":"M"}]' }, 'M'],
    ['shows nothing for malformed custom fields', shirt, { custom_fields: '[{' }, ''],
    [
      'shows nothing for a custom field that contains an object',
      shirt,
      { custom_fields: [{ field_name: 'shirt_size', value: {} }] },
      '',
    ],
  ])('%s', (_, column, row, text) => expect(textOf(column, row)).toBe(text));

  it('sorts bibs as numbers, but shows their leading zeros', () => {
    const bib = participant.bibColumn(options);
    expect(['007', 'A7', '', null].map((value) => columnValue(bib, { bib: value }))).toEqual([
      7,
      'A7',
      null,
      null,
    ]);
    expect(columnText(bib, { bib: '007' })).toBe('007');
    expect(textOf(bib, { bib: '007' })).toBe('007');
  });

  it('groups countries regardless of upper and lower case', () => {
    const country = participant.countryColumn(options);
    expect([columnText(country, { country: 'ES' }), columnValue(country, { country: 'ES' })]).toEqual([
      'ES',
      'es',
    ]);
  });

  it('exports a name without a trailing space if there is no last name', () => {
    expect(columnText(name, { name: 'Sharks', lastname: null })).toBe('Sharks');
  });

  it('exports lap 9999 as "Finish"', () => {
    const laps = [0, 1, 9999, null].map((lap_id) => columnText(passing.lapIdColumn(options), { lap_id }));
    expect(laps).toEqual(['0', '1', 'Finish', '']);
  });

  it('escapes HTML in names', () => {
    const cell = drawn(name, { name: '<img src=x onerror=alert(1)>' });
    expect(cell.querySelector('img')).toBeNull();
    expect(cell.textContent).toBe('<img src=x onerror=alert(1)>');
  });

  it('shows a warning if a participant has no race', () => {
    const race = participant.raceDisplayNameColumn(options);
    expect([columnValue(race, { race_token: 'r' }), columnValue(race, { race_token: '?' })]).toEqual([
      'Maratón',
      '',
    ]);
    expect(tooltips(race, { race_token: '?' })).toEqual(['NO_RACE']);
  });
});

describe('passing cells', () => {
  it('shows the address of a reader if another reader has the same name', () => {
    const device = passing.deviceNameColumn({ ...options, readerAddresses: { A: '192.168.1.12:10000' } });
    const rows = ['A', 'B'].map((device_token) => ({ device_name: 'Drelix', device_token }));
    expect(rows.map((row) => columnText(device, row))).toEqual(['Drelix 192.168.1.12:10000', 'Drelix']);
    expect(columnText(device, { device_token: 'A' })).toBe('');
  });

  it('translates statuses and types in cells, groups and exports', () => {
    const inSpanish = { ...options, t: ((key: string) => `${key} en español`) as never };
    const row = { status: 'ORPHAN', type: 'FLOATING', participant_status: 'IN_RACE' };
    const { passingStatusColumn, passingTypeColumn } = passing;
    for (const columnOf of [passingStatusColumn, passingTypeColumn, participant.participantStatusColumn]) {
      const column = columnOf(inSpanish);
      const text = `${row[column.field]} en español`;
      expect([textOf(column, row), groupingValue(column, row), columnText(column, row)]).toEqual([
        text,
        text,
        text,
      ]);
    }
  });

  const raceTime = passing.passingRaceTimeColumn(options);

  it.each([
    [{ race_time_millis: 3_723_456, status: 'VALID' }, '1:02:03.456', []],
    [{ race_time_millis: 0, status: 'VALID' }, '00:00:00', []],
    [
      { race_time_millis: -5000, status: 'VALID' },
      '-00:00:05',
      [expect.stringContaining('invalid negative')],
    ],
    [{ race_time_millis: '12345.9', status: 'VALID' }, "12.345''", []],
    [
      { race_time_display: '45', status: 'ORPHAN' },
      "45''",
      [expect.stringContaining('no start time reference')],
    ],
    [{ status: 'VALID' }, '—', ['Race time unknown']],
  ])('for the passing %o, shows the race time %s', (row, text, explanations) => {
    expect(textOf(raceTime, row)).toBe(text);
    expect(tooltips(raceTime, row)).toEqual(explanations);
  });

  it.each([
    [
      'shows no lap number for a sector',
      passing.lapIdOrLapNoColumn(options),
      { sector_seq: 2, virtual_lap: 3 },
      '-',
    ],
    [
      'shows the virtual lap of a sector',
      passing.virtualLapColumn(options),
      { sector_seq: 2, virtual_lap: 3 },
      '3',
    ],
    ['shows lap 0', passing.lapIdColumn(options), { lap_id: 0 }, '0'],
    ['shows lap 9999 as a flag', passing.lapIdColumn(options), { lap_id: 9999 }, ''],
    [
      'shows the first name that a device has',
      passing.deviceNameColumn(options),
      { device_info: { label: ' Mat ' } },
      'Mat',
    ],
    [
      'shows a dash for a device without a name',
      passing.deviceNameColumn(options),
      { device_name: ' ' },
      '—',
    ],
    ['shows a dash for an invalid timestamp', passing.timestampColumn(options), { timestamp: 'soon' }, '-'],
  ])('%s', (_, column, row, text) => expect(textOf(column, row)).toBe(text));

  it.each([undefined, true])(
    'shows a time in the hour that daylight saving skips (hidesDay: %s)',
    (hidesDay) => {
      vi.stubEnv('TZ', 'Europe/Madrid');
      const column = passing.timestampColumn({ ...options, hidesDay });
      expect(textOf(column, { timestamp: '2026-03-29T02:25:08.000' })).toContain('2:25:08');
    },
  );

  it("shows the reference chip of a passing only if it differs from the participant's chip", () => {
    const checkpoint = passing.checkpointNameColumn(options);
    const row = { checkpoint_name: 'Km 5 ', resolved_via_chip_bib_reference: true };
    expect(textOf(checkpoint, { ...row, reference_chip_code: 'ABC' })).toBe('Km 5 ');
    expect(textOf(checkpoint, { ...row, reference_chip_code: 'XYZ' })).toBe('Km 5 XYZ');
  });
});

describe('result cells', () => {
  it('sorts participants by their first group place if their primary group has no places', () => {
    const column = result.groupRankColumn(options);
    const group_ranks = [
      { group_id: 'Relay', rank: 3 },
      { group_id: 'Police', rank: 1 },
    ];
    const valueOf = (group_rank: number | null) =>
      column.valueGetter!(undefined, { rankings: { group_rank, group_ranks } });
    expect([valueOf(null), valueOf(1)]).toEqual([3, 1]);
  });

  const ownOrder = {
    race_order_override_applied: true,
    group_id: 'U16',
    group_race_order_segment_name: 'Climb',
    group_race_time_millis: 61_000,
  };

  it.each([
    ['shows a rank', result.globalRankColumn(options), { rankings: { global_rank: 12 } }, '12'],
    ['shows nothing without a rank', result.genderRankColumn(options), {}, ''],
    [
      'shows the ranks in several groups',
      result.groupRankColumn(options),
      {
        rankings: {
          group_ranks: [
            { group_id: 'A', rank: 2 },
            { group_id: 'B', rank: 1 },
          ],
        },
      },
      'A #2B #1',
    ],
    [
      'shows dashes for a negative time',
      result.raceTimeColumn(options),
      { race_time_millis: -1000 },
      '--:--:--',
    ],
    ['shows dashes for a missing time', result.raceTimeColumn(options), {}, '--:--.000'],
    [
      'shows the time for the segment that ranks the group',
      result.groupOrderTimeColumn(options),
      ownOrder,
      '1:01.000',
    ],
    [
      'ignores a group ranking without a segment',
      result.groupOrderTimeColumn(options),
      { ...ownOrder, group_race_order_segment_name: ' ' },
      '',
    ],
    [
      'shows the rank at a checkpoint without a time',
      result.checkpointColumns(options)[0]!,
      { checkpointStats: { checkpoint_0: { timeMillis: 0, rank: 3 } } },
      '—(3)',
    ],
    [
      'shows the status of participants who are out of the race instead of their position',
      result.positionColumn(options),
      { participant_status: 'DNF', position: 3 },
      'DNF',
    ],
    [
      'shows the positions gained',
      result.positionChangeColumn(options),
      { position_change: '+3 places' },
      '+3',
    ],
    [
      'shows no position change for participants who are out of the race',
      result.positionChangeColumn(options),
      { position_change: 2, status: ' dnf ' },
      '',
    ],
  ])('%s', (_, column, row, text) => expect(textOf(column, row)).toBe(text));

  it('names the segment that determines the group ranking in a tooltip', () => {
    const [tooltip] = tooltips(result.groupRaceOrderSegmentNameColumn(options), ownOrder);
    expect(tooltip).toBe('U16 group rankings use Climb as race order segment');
  });

  it.each([
    [undefined, 0, '—', false],
    ['-', 0, '—', false],
    ['00', 0, '=', true],
    [-2, -2, '-2', true],
    ['n/a', 0, 'n/a', false],
  ])('parses %s as a position change', (value, delta, display, available) => {
    expect(positionChangeDisplay(value)).toEqual({ delta, display, available });
  });
});

describe('lap and segment cells', () => {
  const sectors = [
    { checkpoint_name: 'Bridge', sector_time_millis: 61_234 },
    { checkpoint_token: 'gate', sector_time_millis: -1 },
    { sector_time_millis: null },
  ];

  it.each([
    [
      'shows a dash for the time of an unfinished lap',
      lap.lapTimeColumn(options),
      { lap_time_millis: null },
      '—',
    ],
    [
      'shows the time of the fastest lap',
      lap.lapTimeColumn(options),
      { lap_no: 2, fastest_lap_no: 2, lap_time_millis: 61_234 },
      '1:01.234',
    ],
    [
      'shows the laps of the race if no target is given',
      lap.lapNoColumn({ ...options, targetLaps: 0 }),
      { lap_no: 2, target_laps: 5 },
      '2 / 5',
    ],
    [
      'shows the lap number and the target laps of the race',
      lap.lapNoColumn({ ...options, targetLaps: 5 }),
      { lap_no: 2 },
      '2 / 5',
    ],
    [
      'shows only the lap number if the race has no target laps',
      lap.lapNoColumn({ ...options, targetLaps: 0 }),
      { lap_no: 2 },
      '2',
    ],
    [
      'shows the number of a segment that has no name',
      segment.segmentNameColumn(options),
      { name: ' ', display_order: 2 },
      'Segment 2',
    ],
    [
      'accepts a segment time that is stored as a string',
      segment.participantSegmentTimeColumn(options),
      { segment_time_millis: '90500' },
      '1:30.500',
    ],
    [
      'shows a dash for a negative segment time',
      segment.participantSegmentTimeColumn(options),
      { segment_time_millis: -5 },
      '—',
    ],
    [
      'shows a dash for a segment that the participant has not finished',
      segmentTimesGridColumns(options, [{ name: 'Bike' }]).at(-1)!,
      { segments: [{ name: 'Bike', segment_time_millis: null }] },
      '-',
    ],
  ])('%s', (_, column, row, text) => expect(textOf(column, row)).toBe(text));

  it('lists the sectors of a lap in its tooltip', () => {
    const [tooltip] = tooltips(lap.lapTimeColumn(options), { lap_no: 1, sectors });
    expect(tooltip!.split('\n')).toEqual(['Sectors', 'Bridge\t1:01.234', 'gate\t—', 'Sector 3\t—']);
    expect(tooltips(lap.lapTimeColumn(options), { lap_no: 1, sectors: [] })).toEqual([]);
  });

  it('marks the segment that determines the race ranking', () => {
    const name = segment.segmentNameColumn(options);
    const ranking = { name: 'Climb', race_order_segment: true };
    expect(tooltips(name, ranking)).toEqual(['Race order segment']);
    const group_race_order_override_tooltip = 'ranks U16';
    expect(tooltips(name, { ...ranking, group_race_order_override_tooltip })).toEqual(['ranks U16']);
  });
});

describe('colours and statuses', () => {
  const { genderColors, text, rankColors, raceStatusColors } = theme.palette;

  it('colours participants by the gender mapping of the event', () => {
    const colorOf = (gender: string | null, male?: string) =>
      getParticipantGenderColor(options.genderMapping, { gender }, theme, male);
    expect([' f ', 'MUJER', 'm', 'X', null].map((gender) => colorOf(gender))).toEqual([
      genderColors.female,
      genderColors.female,
      text.primary,
      genderColors.noGender,
      genderColors.noGender,
    ]);
    expect(colorOf('m', 'blue')).toBe('blue');
    expect(getParticipantGenderColor(null, { gender: 'F' }, theme)).toBe(text.primary);
  });

  it('provides colours for the first five ranks', () => {
    expect([1, 5, 6, 0, 2.5, null].map((rank) => rankColor(rank, theme))).toEqual([
      rankColors.first,
      rankColors.fifth,
      ...Array(4).fill(rankColors.neutral),
    ]);
    expect(raceStatusColor(true, null, theme)).toBe(raceStatusColors.default);
    expect(raceStatusColor(false, true, theme)).toBe(raceStatusColors.notProcessingPassings);
  });

  it('recognises participants who are out of the race by their status', () => {
    expect(
      [{ participant_status: ' dnf ' }, { status: 'DID_NOT_START' }, { status: 'FINISH' }].map(
        isExcludedParticipant,
      ),
    ).toEqual([true, true, false]);
  });
});
