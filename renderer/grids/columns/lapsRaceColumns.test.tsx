import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it } from 'vitest';
import { darkTheme as theme } from '../../ui/theme/darkTheme';
import { drawPlainContent } from '../library/plainContent';
import { columnText, columnValue } from '../rows/columnValue';
import { sortRows } from '../rows/sortRows';
import type { AnyColumn, ColumnFactoryOptions, GridRow } from './columnModel';
import { lapColumns } from './lapReportColumns';
import { fastestLapColumn, gapColumn, lapsProgressColumn, sectorColumns } from './lapsRaceColumns';

const t = ((key: string, values: Record<string, unknown> = {}) =>
  key.replace(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]))) as never;
const options: ColumnFactoryOptions = {
  t,
  theme,
  timekeeping: 'MILLISECONDS',
  sectorDefinitions: [{ field: 'sector_1', label: 'S1' }],
  lapNumbers: [2],
};
const best: AnyColumn = fastestLapColumn(options);
const laps: AnyColumn = lapsProgressColumn(options);
const gap: AnyColumn = gapColumn(options);
const sector: AnyColumn = sectorColumns(options)[0]!;
const secondLap: AnyColumn = lapColumns(options)[0]!;

function drawn(column: AnyColumn, row: GridRow, rows = [row]): HTMLElement {
  const cell = document.createElement('div');
  const value = columnValue(column, row);
  const content = column.renderCell!({ row, value, field: column.field, allRows: () => rows });
  expect(drawPlainContent(content, cell)).toBe(true);
  return cell;
}

const inLap = (lapNo: number) => ({
  latestLap: { lap_no: 3 },
  sectorTimes: { sector_1: { timeMillis: 61_200, lapNo } },
});

it.each([
  ['shows the target laps before the first lap is completed', laps, { target_laps: 20 }, '- / 20'],
  [
    'does not show the current lap once it is completed',
    laps,
    { completed_laps_count: 12, target_laps: 20, current_lap: 12 },
    '12 / 20',
  ],
  ['shows the gap in laps', gap, { lapGapLaps: 2, lapGapMillis: 5 }, '2 L'],
  ['shows a gap of zero for the leader', gap, { lapGapMillis: 0 }, "0''"],
  [
    'shows no gap for participants who are out of the race',
    gap,
    { lapGapMillis: 1500, participant_status: 'DNF' },
    '',
  ],
  ['shows a sector of the current lap', sector, inLap(3), '1:01.200'],
  ['hides a sector of an earlier lap', sector, inLap(2), ''],
  [
    'shows dashes for a lap that the participant has not completed',
    secondLap,
    { laps: [{ lap_no: 1, lap_time_millis: 5 }] },
    '--:--:--',
  ],
])('%s', (_, column, row, text) => expect(drawn(column, row).textContent).toBe(text));

it('marks the fastest lap of the race', () => {
  const rows = [
    { fastest_lap_millis: 83_456, fastest_lap_no: 7 },
    { fastest_lap_millis: 84_000 },
    { fastest_lap_millis: 60_000, participant_status: 'DNF' },
  ];
  const cells = rows.map((row) => drawn(best, row, rows));
  expect(cells.map((cell) => cell.textContent)).toEqual(['1:23.456(7)', '1:24.000', '—']);
  expect(cells.map((cell) => cell.querySelector('.tvk-chip') !== null)).toEqual([true, false, false]);
});

it.each([
  [best, [{}, { fastest_lap_millis: 65_000 }, { fastest_lap_millis: 59_000 }], ["59.000''", '1:05.000', '']],
  [
    laps,
    [{ completed_laps_count: 12 }, { completed_laps_count: 9, current_lap: 10 }, { completed_laps_count: 9 }],
    ['9', '9 (current lap: 10)', '12'],
  ],
  [
    gap,
    [{}, { lapGapLaps: 1 }, { lapGapMillis: 65_000 }, { lapGapMillis: 900 }],
    ['900ms', "1m 5''", '1 L', '—'],
  ],
])('sorts the column by number, not alphabetically (%#)', (column, rows, ascending) => {
  const { field } = column;
  const sorted = (sort: 'asc' | 'desc') =>
    sortRows(rows, new Map([[field, column]]), [{ field, sort }]).map((row) => columnText(column, row));
  expect(sorted('asc')).toEqual(ascending);
  expect(sorted('desc')).toEqual([...ascending].reverse());
});

it('shows the details of a completed lap in a tooltip', () => {
  const lap = { lap_no: 2, lap_time_millis: 61_000, lap_rank: 3, sectors: [{ sector_time_millis: null }] };
  const row = { bib: '12', name: 'Ana', fastest_lap_no: 2, lapGapLaps: 1, laps: [lap] };
  expect(renderToStaticMarkup(secondLap.renderTooltip!(row)).replace(/(<[^>]+>| )+/g, ' ')).toBe(
    ' #12 - Ana Lap 2: 1:01.000 Best Lap Rank: 3 Interval: — Gap: 1 L Sectors Sector 1: --:--:-- ',
  );
  expect(secondLap.renderTooltip!({ laps: [] })).toBeUndefined();
});
