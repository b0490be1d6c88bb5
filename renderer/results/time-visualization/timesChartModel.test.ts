/*
 * Checks the calculations behind the time charts and their exports without rendering anything. The
 * cases cover row sizes, the range of drawn rows, the segments shown at first, axis labels,
 * tooltips, export texts and the choice of demographic counts. Most expected values follow from
 * limits in the model, so changing one of its constants will change the numbers here.
 */
import { expect, it } from 'vitest';
import { darkTheme as theme } from '../../ui/theme/darkTheme';
import {
  chartGeometry,
  truncateLabel,
  lapSeries,
  rowWindow,
  segmentSeries,
  timesTooltip,
} from './timesChartModel';
import { timesChartOption } from './timesChartOption';
import { lapReportExportFormatters, segmentTimesExportFormatters } from './timesExport';
import { lapNumbersOf } from '../../domain/results/timeTrialLaps';
import { selectTimeVisualizationDemographics, type TimeVisualizationRow } from './timeVisualizationModel';

/**
 * Stands in for the translation function: it keeps the part of the key after the last dot and
 * appends the values. For example, 'Lap {{lap}}' with lap 4 gives "Lap {{lap}} 4", so the
 * placeholders in the expected texts are intended.
 */
const t = ((key: string, values: object = {}) =>
  [key.split('.').at(-1), ...Object.values(values).map(String)].join(' ')) as never;
const rowsOf = (count: number, row: TimeVisualizationRow = {}) => Array.from({ length: count }, () => row);

it('adapts the row height to the number of rows', () => {
  // 1000 / 150 is about 6.7, which is raised to the minimum of 10. The font size would be 7 and is
  // raised to 10, and the one-character label is given the minimum width of 80.
  expect(chartGeometry(rowsOf(150), 3, true)).toEqual({ rowHeight: 10, fontSize: 10, axisWidth: 80 });
  // The upper limits apply here: 1000 / 20 = 50 is cut to 40, the font size 28 to 14, and the
  // width 40 * 8.5 = 340 to 264.
  expect(chartGeometry(rowsOf(20, { name: 'x'.repeat(40) }), 3, true)).toEqual({
    rowHeight: 40,
    fontSize: 14,
    axisWidth: 264,
  });
  // Three grouped bars need the minimum of 10 pixels each.
  expect(chartGeometry(rowsOf(150), 3, false).rowHeight).toBe(30);
  // 264 / 8.5 leaves room for 31 characters, three of which are the dots.
  expect(truncateLabel('x'.repeat(40), 264)).toBe(`${'x'.repeat(28)}...`);
});

// The third case starts above the chart and the fourth lies entirely below it. Both are moved to
// the chart's edges, so there are rows to draw in either case.
it.each([
  [0, 600, 0, 98],
  [500, 1100, 30, 148],
  [-300, 300, 0, 62],
  [5000, 5600, 120, 150],
])(
  'draws only rows near the visible area (pixels %i to %i: rows %i to %i)',
  (top, bottom, startIndex, endIndex) => {
    expect(rowWindow(150, 10, { top, bottom })).toMatchObject({ startIndex, endIndex });
  },
);

it('initially hides segments that overlap the legs of the course', () => {
  const race = { checkpoints: [...'SLF'].map((checkpoint_token, lap_id) => ({ checkpoint_token, lap_id })) };
  const shownOf = (...names: string[]) =>
    segmentSeries(
      names.map((name) => {
        const [checkpoint_from, checkpoint_to] = name.split('-');
        // GUNSHOT is not a checkpoint of the course, so its lap number becomes -1.
        const [lap_from, lap_to] = [checkpoint_from, checkpoint_to].map((each) => 'SLF'.indexOf(each!));
        return { name, checkpoint_from, lap_from, checkpoint_to, lap_to };
      }),
      race,
    ).flatMap((each) => (each.isHiddenAtFirst ? [] : each.name));
  expect(shownOf('GUNSHOT-L', 'GUNSHOT-F', 'S-F', 'S-L', 'L-F')).toEqual(['S-L', 'L-F']);
  // Without L-F only one leg is left, but that is enough to hide the longer segments.
  expect(shownOf('GUNSHOT-F', 'S-L', 'S-F')).toEqual(['S-L']);
});

it('shows participants with the same label in separate rows', () => {
  const rows = [{ participant_token: 'A' }, { participant_token: 'B' }];
  const bars = {
    rows,
    series: segmentSeries([{ name: 'Run' }], {}),
    isStacked: true,
    geometry: chartGeometry(rows, 1, true),
  };
  const { data, axisLabel } = timesChartOption(bars, { t, theme }).yAxis as {
    data: string[];
    axisLabel: { formatter: (band: string) => string };
  };
  // The axis entries must differ even though both labels are the same dash; with equal entries,
  // the two participants would share one row.
  expect(new Set(data).size).toBe(2);
  expect(data.map(axisLabel.formatter)).toEqual(['—', '—']);
});

it("shows the participant's current gap in the tooltip of a lap without a gap", () => {
  const laps = [{ lap_no: 4, lap_time_millis: 61_000, interval_millis: 1500, sectors: [{}] }, { lap_no: 1 }];
  const row = { bib: '7', name: 'Ana', tt_interval_laps: 1, tt_gap_laps: 2, laps };
  // The second series belongs to lap 4, although that lap comes first in the row.
  const [, fourth] = lapSeries(lapNumbersOf([row]), { t });
  // The lap has its own interval of 1500 ms but no gap, so the gap comes from the participant's 2
  // laps. Details without a value leave no line, whereas a sector without a time keeps its line
  // with dashes.
  expect(timesTooltip(row, [fourth!], { t }).map(({ text }) => text)).toEqual([
    '7-Ana',
    'segmentLine Lap {{lap}} 4 1:01',
    "interval: 1.5''",
    'gap: 2 L',
    'Sectors',
    'Sector {{index}} 1: --:--:--',
  ]);
});

it.each<[string, TimeVisualizationRow, string]>([
  ['segment_Bike', { segments: [{ name: 'Bike', segment_time_millis: 65_000 }] }, '1:05'],
  ['segment_Bike', { segments: [] }, ''],
  [
    'laps_progress',
    { completed_laps_count: 3, target_laps: 10, current_lap: 4 },
    '3/10\ncurrent lap: {{lap}} 4',
  ],
  ['laps_progress', { target_laps: 5 }, '0/5'],
  ['laps_progress', {}, '—'],
  ['lap_3', { laps: [{ lap_no: 2, lap_time_millis: 5000 }] }, '—'],
  ['full_name', { penalty_or_reward_time_seconds: 60 }, 'Ana (+60s)'],
  ['full_name', { penalty_or_reward_time_seconds: 60, participant_status: 'DNF' }, 'Ana (DNF)'],
])('formats the field %s for exports: %j', (field, row, text) => {
  const formatters = {
    ...segmentTimesExportFormatters([{ name: 'Bike' }], 'SECONDS'),
    ...lapReportExportFormatters([3], t, 'SECONDS'),
  };
  // The value is empty except for the name, so the other expected texts can come only from the
  // row.
  const value = field === 'full_name' ? 'Ana' : '';
  expect(formatters[field]!(value, { value, row })).toBe(text);
});

it("uses the backend's counts for a laps race only if all of them are valid", () => {
  const summaryWith = (count: number) => ({
    participantsCount: 3,
    genderRows: [{ count }],
    ageGroupRows: [],
    groupRows: [],
  });
  expect(selectTimeVisualizationDemographics(summaryWith(3), true)).toEqual(summaryWith(3));
  // A single negative count is enough to reject the whole summary, even though participantsCount
  // is valid.
  expect(selectTimeVisualizationDemographics(summaryWith(-3), true)).toBeNull();
});
