import { parse } from 'papaparse';
import { describe, expect, it } from 'vitest';
import { formatSignedHms } from '../../domain/formats/formatSignedHms';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridHandle } from '../state/gridHandle';
import { csvFile } from './exportGridToCsv';
import { buildGridExportData, type FieldFormatters, type GridExportData } from './gridExportData';
import { readAllRows } from './readAllRows';
import { buildExportSubtitle, columnsByPage, pdfSections, sharedWidths, widthsFor } from './pdfModel';
import { resultsExportFormatters } from './resultsExportFormatters';

function gridOf(columns: AnyColumn[], rows: GridRow[]): GridHandle {
  return {
    visibleColumns: () => columns,
    column: (field: string) => columns.find((column) => column.field === field),
    filteredRows: () => rows,
  } as unknown as GridHandle;
}

const t = ((key: string, values: Record<string, unknown> = {}) =>
  key.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]))) as never;

describe('CSV file', () => {
  const csvText = async (data: GridExportData) => (await csvFile(data, ';')).text();
  const wild = [
    'García; "Pepe"',
    'two\nlines',
    'two\r\nlines',
    '=1+1',
    '+34 600',
    '-5',
    '@cmd',
    "'quoted'",
    '<b>bold</b>',
    'Ana 🏃‍♀️',
    '  blanks around  ',
    '007',
    '"',
    '',
    'x'.repeat(10_000),
  ];

  it('preserves special characters, spaces and line breaks', async () => {
    const rows = wild.map((name, index) => ({ name, bib: String(index) }));
    const text = await csvText(buildGridExportData(gridOf([{ field: 'bib' }, { field: 'name' }], rows)));
    const read = parse<string[]>(text, { delimiter: ';' }).data;
    expect(read).toEqual([['bib', 'name'], ...rows.map(({ bib, name }) => [bib, name])]);
  });

  it('does not end with a line break if it contains rows', async () => {
    expect(await csvText({ headers: [{ header: 'A', dataKey: 'a' }], rows: [{ a: '1' }, { a: '2' }] })).toBe(
      'A\r\n1\r\n2',
    );
    expect(await csvText({ headers: [{ header: 'A', dataKey: 'a' }], rows: [] })).toBe('A\r\n');
  });

  it('prevents spreadsheets from running typed values as formulas', async () => {
    const typed = ['=1+1', '+34 600', '-5', '-1+1', '@cmd', 'Ana'];
    const grid = gridOf(
      [{ field: 'team', isTypedText: true }],
      typed.map((team) => ({ team })),
    );
    expect((await csvText(buildGridExportData(grid))).split('\r\n')).toEqual([
      'team',
      "'=1+1",
      '+34 600',
      '-5',
      "'-1+1",
      "'@cmd",
      'Ana',
    ]);
  });
});

describe('loading the rows of all pages', () => {
  const read = async (listAt: (read: number) => string[], version: (read: number) => number) => {
    let reads = 0;
    const readPart = async ({ offset, limit }: { offset: number; limit: number }) => {
      const [list, at] = [listAt(reads), version(reads)];
      reads += 1;
      return {
        rows: list.slice(offset, offset + limit).map((id) => ({ id })),
        total: list.length,
        version: at,
      };
    };
    const rows = await readAllRows(
      readPart,
      ({ id }) => String(id),
      () => {},
    );
    return rows.map(({ id }) => id);
  };
  const ids = Array.from({ length: 2500 }, (_, index) => String(index));
  const arrivals = Array.from({ length: 600 }, (_, index) => `new ${index}`);

  it.each([
    ['do not change', () => ids, () => 1, ids],
    [
      'change their order',
      (at: number) => (at === 0 ? ids : ids.toReversed()),
      (at: number) => Math.min(at, 1),
      ids.toReversed(),
    ],
    ['are deleted', (at: number) => (at === 0 ? ids : ids.slice(1)), () => 1, ids.slice(1)],
    [
      'are deleted while others are added at the end',
      (at: number) => (at === 0 ? ids : [...ids.slice(2), 'late', 'later']),
      () => 1,
      [...ids.slice(2), 'late', 'later'],
    ],
    ['are added at the top', (at: number) => (at === 0 ? ids : [...arrivals, ...ids]), () => 1, ids],
  ])('returns each row exactly once if rows %s during loading', async (_what, listAt, version, expected) => {
    expect(await read(listAt, version)).toEqual(expected);
  });
});

describe('grid export', () => {
  const exported = (column: AnyColumn, row: GridRow, fieldFormatters?: FieldFormatters) =>
    buildGridExportData(gridOf([column], [row]), { fieldFormatters }).rows[0]?.[column.field];

  it('omits tokens and buttons', () => {
    const columns: AnyColumn[] = [
      { field: 'participant_token' },
      { field: 'passing_token' },
      { field: 'menu', type: 'actions' },
      { field: 'drag', disableExport: true },
      { field: 'rank', renderHeader: () => ['Ra', 'nk', null, false] },
      { field: 'bare', renderHeader: () => null },
    ];
    const { headers } = buildGridExportData(gridOf(columns, []));
    expect(headers).toEqual([
      { header: 'Rank', dataKey: 'rank' },
      { header: 'bare', dataKey: 'bare' },
    ]);
  });

  it('uses the formatter of the column', () => {
    const failing = {
      a: () => {
        throw new Error('malformed row');
      },
    };
    expect(exported({ field: 'a', valueFormatter: (value) => `${value} laps` }, { a: 3 })).toBe('3 laps');
    expect(exported({ field: 'a' }, { a: { b: 1 } })).toBe('{"b":1}');
    expect(exported({ field: 'a' }, { a: 'kept' }, failing)).toBe('kept');
    expect(exported({ field: 'race_time_millis' }, {})).toBe('00:00:00');
    expect(exported({ field: 'segment_Bike' }, { segment_Bike: 125_000 })).toBe('00:02:05');
    expect(exported({ field: 'segment_Bike' }, { segment_Bike: '' })).toBe('');
    expect(exported({ field: 'group_id' }, { group_id: 'A', group_ids: ['A', 'B'] })).toBe('A (primary), B');
  });

  it('can include the values of hidden columns', () => {
    const grid = gridOf([{ field: 'race', valueGetter: () => 'Maratón' }], [{ bib: 7 }]);
    grid.visibleColumns = () => [];
    expect(buildGridExportData(grid, { alwaysEmbedFields: ['race', 'bib', 'none'] }).rows).toEqual([
      { race: 'Maratón', bib: '7' },
    ]);
  });

  it.each([
    [null, ''],
    ['', '00:00:00'],
    ['abc', ''],
    [-1500, '-00:00:01'],
    [360_000_000, '100:00:00'],
  ])('formats a duration of %s ms as "%s"', (millis, text) => expect(formatSignedHms(millis)).toBe(text));
});

describe('results export', () => {
  const text = (field: string, row: GridRow, timekeeping = 'SECONDS') => {
    const formatter = resultsExportFormatters({ t, timekeeping, isTimeTrial: true })[field]!;
    return formatter(row[field] ?? '', { value: row[field], row });
  };

  it.each([
    ['race_time_millis', {}, ''],
    ['gender_rank', { rankings: { gender_rank: null }, gender_rank: 2 }, ''],
    ['gender_rank', { gender_rank: 2 }, '2'],
    ['global_rank', { rankings: { global_rank: 1 }, participant_status: 'FINISH' }, '1'],
    ['global_rank', { rankings: { global_rank: null }, participant_status: 'DSQ' }, 'DSQ'],
    ['gap', { lapGapMillis: 5000, participant_status: 'DSQ' }, ''],
    ['group_order_time_millis', { group_race_time_millis: 61_000 }, ''],
    [
      'group_order_time_millis',
      { race_order_override_applied: true, group_race_time_millis: 61_000 },
      '1:01',
    ],
    [
      'laps_progress',
      { completed_laps_count: 3, target_laps: 10, current_lap: 4 },
      '3 / 10 (current lap: 4)',
    ],
    ['laps_progress', { completed_laps_count: 10, target_laps: 10, current_lap: 10 }, '10 / 10'],
    ['laps_progress', { target_laps: 10 }, '0 / 10'],
    ['gap', { lapGapMillis: null, lapGapLaps: null }, ''],
    ['gap', { lapGapMillis: 0 }, "0''"],
    ['gap', { lapGapMillis: 5000, lapGapLaps: 2 }, '2 L'],
    ['interval', { lapIntervalMillis: null, tt_interval_millis: 65_000 }, "1m 5''"],
    ['fastest_lap_millis', { fastest_lap_millis: 61_234, fastest_lap_no: 5 }, '1:01 (Lap 5)'],
  ])('formats the field %s of %o as "%s"', (field, row, expected) => expect(text(field, row)).toBe(expected));

  it('formats race times with the precision of the race', () => {
    expect(text('race_time_millis', { race_time_millis: 3_723_456 }, 'MILLISECONDS')).toBe('1:02:03.456');
  });
});

describe('PDF report', () => {
  it('describes the search, filters and grouping in the subtitle', () => {
    const filterModel = {
      items: [
        { field: 'bib', operator: '>', value: '10' },
        { field: 'club', operator: 'isEmpty' },
      ],
      quickFilterValues: ['anna', ' ', 'smith'],
    };
    const subtitle = buildExportSubtitle(
      'Created today',
      { filterModel, rowGrouping: ['gender', 'club'] },
      t,
      {
        filterSummary: ['Status: Finish', ''],
      },
    );
    expect(subtitle).toBe(
      'Created today (Searched: "anna smith" · Filters: bib > 10; club isEmpty · Status: Finish · Grouped by: gender › club)',
    );
    expect(buildExportSubtitle('Base', { filterModel: { items: [] }, rowGrouping: [] }, t)).toBe('Base');
  });

  it('starts a new section with a title for each group', () => {
    const grouping = [
      { field: 'gender', header: 'Gender' },
      { field: 'age', header: 'Age Group' },
    ];
    const rows = [
      { gender: 'F', age: 'M40' },
      { gender: 'F', age: 'M40' },
      { gender: 'F', age: '' },
      { gender: 'M' },
    ];
    const sections = pdfSections(rows as Record<string, string>[], grouping);
    expect(sections.map(({ title, rows }) => [title, rows.length])).toEqual([
      ['Gender: F · Age Group: M40', 2],
      ['Gender: F', 1],
      ['Gender: M', 1],
    ]);
  });

  it('makes only the wide columns narrower if the page is too narrow', () => {
    expect(sharedWidths([50, 50], 200)).toEqual([100, 100]);
    expect(sharedWidths([40, 1000, 500], 240)).toEqual([40, 100, 100]);
  });

  it('wraps headers before it wraps cells', () => {
    const options = [
      [50, 50],
      [50, 100],
      [100, 100],
    ];
    expect(widthsFor(options, 400)).toEqual([200, 200]);
    expect(widthsFor(options, 180)).toEqual([80, 100]);
    expect(widthsFor(options, 120)).toEqual([50, 70]);
    expect(widthsFor(options, 90)).toBeNull();
  });

  it('repeats the bib and name on each page if the columns need several pages', () => {
    const column = (name: string, width: number, isRepeated = false) => ({ name, width, isRepeated });
    const times = ['5k', '10k', '20k', 'half'].map((name) => column(name, 40));
    const columns = [column('rank', 20), column('bib', 20, true), column('name', 40, true), ...times];
    const pagesOf = (dealt: typeof columns) =>
      columnsByPage(dealt, 125).map((page) => page.map(({ name }) => name).join(' '));
    expect(pagesOf(columns)).toEqual(['rank bib name 5k', 'bib name 10k', 'bib name 20k', 'bib name half']);
    const pinnedRight = columns.toSorted((a, b) => Number(a.isRepeated) - Number(b.isRepeated));
    expect(pagesOf(pinnedRight)).toEqual([
      'rank 5k bib name',
      '10k bib name',
      '20k bib name',
      'half bib name',
    ]);
  });
});
