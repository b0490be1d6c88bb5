/*
 * Holds the calculations for the time charts, free of any rendering. Segments or laps are first
 * turned into series, each with a name, a color and a function that reads its time from a row; the
 * tooltip then works with such series without knowing which kind they are. The geometry settles
 * the row height and label width for all loaded rows, and the row window uses that height to
 * choose which of them are drawn.
 */
import type { TFunction } from 'i18next';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import type { Race, Segment } from '../../domain/generated/records';
import { legsOf } from '../../domain/results/raceLegs';
import { clamp } from '../../domain/rules/clamp';
import { NO_VALUE, sectorName, trimmedText } from '../../grids/columns/cellParts';
import { inSegmentOrder, segmentEntry } from '../../grids/columns/columnSets';
import type { TooltipLine } from '../shared/chartTooltip';
import { formatSegmentTime } from '../shared/segmentTimeTexts';
import { lapOf, type TimeVisualizationRow } from './timeVisualizationModel';

const SEGMENT_CHART_PALETTE = [
  '#8884d8',
  '#82ca9d',
  '#ffc658',
  '#d0ed57',
  '#a4de6c',
  '#8dd1e1',
  '#83a6ed',
  '#8a89a6',
  '#a05d56',
  '#d0743c',
  '#ff8c00',
];

/** The bars for one segment or lap, one for each participant. */
export interface TimesSeries {
  name: string;
  color: string;
  millisOf: (row: TimeVisualizationRow) => number | null | undefined;
  isHiddenAtFirst?: boolean;
  /** If missing, all bars of a row share one tooltip. */
  detailsOf?: (row: TimeVisualizationRow) => TooltipLine[];
}

interface TextOptions {
  t: TFunction;
  timekeeping?: string | null;
}

/**
 * Starts again after the last color, so the twelfth series has the same color as the first.
 */
const colorAt = (index: number) => SEGMENT_CHART_PALETTE[index % SEGMENT_CHART_PALETTE.length]!;
const timeOrDashes = (millis: unknown, { timekeeping }: TextOptions) =>
  formatSegmentTime(millis, timekeeping) || '--:--:--';

/**
 * If the course has legs, initially shows only the legs. Other segments overlap them, so the stacked bars would be too
 * long.
 */
export function segmentSeries(segments: readonly Segment[], race: Race): TimesSeries[] {
  // Colors follow this order and are assigned before anything is hidden, so a segment keeps its
  // color when others are switched off.
  const ordered = inSegmentOrder(segments);
  // Legs are compared by identity below, so they must be looked up in the same objects that are
  // mapped.
  const legs = legsOf(ordered, race);
  return ordered.map((segment, index) => ({
    name: segment.name ?? '',
    color: colorAt(index),
    millisOf: (row) => segmentEntry(row, segment.name)?.segment_time_millis,
    isHiddenAtFirst: legs.length > 0 && !legs.includes(segment),
  }));
}

export function lapSeries(lapNumbers: readonly number[], options: TextOptions): TimesSeries[] {
  return lapNumbers.map((lap, index) => ({
    name: options.t('Lap {{lap}}', { lap }),
    color: colorAt(index),
    // A row without this lap gives undefined, not 0, and the tooltip then shows dashes as its
    // time.
    millisOf: (row) => lapOf(row, lap)?.lap_time_millis,
    detailsOf: (row) => lapDetails(row, lap, options),
  }));
}

/**
 * Builds the tooltip lines below a lap's time. A missing lap is treated as an empty one, so only
 * the participant's current interval and gap can appear. A lap's own gap of 0 counts as present;
 * only a missing or negative one is replaced by the current gap.
 */
function lapDetails(row: TimeVisualizationRow, number: number, options: TextOptions): TooltipLine[] {
  const { t, timekeeping } = options;
  const lap = lapOf(row, number) ?? {};
  /** The gap of this lap, or the participant's current gap if the lap has none. */
  const distance = (own?: number | null, millis?: number | null, laps?: number | null) =>
    (own ?? -1) >= 0
      ? formatTimeTrialGap(own, null, timekeeping)
      : formatTimeTrialGap(millis, laps, timekeeping);
  // Details that are empty, numerically 0 or NO_VALUE are dropped, so a position change of 0 adds
  // no line.
  const details = [
    [t('grid.participantLaps.accumulated'), formatSegmentTime(lap.accumulated_time_millis, timekeeping)],
    [t('Pace'), lap.lap_pace],
    [t('grid.participantLaps.rank'), lap.lap_rank],
    [t('grid.participantLaps.posChange'), lap.position_change],
    [
      t('grid.participantLaps.interval'),
      distance(lap.interval_millis, row.tt_interval_millis, row.tt_interval_laps),
    ],
    [t('grid.participantLaps.gap'), distance(lap.gap_millis, row.tt_gap_millis, row.tt_gap_laps)],
  ].filter(([, value]) => value && value !== NO_VALUE);
  // Unlike the details above, sectors without a time are kept and show dashes, so that a missing
  // reading stands out and the numbering has no holes.
  const sectors = (lap.sectors ?? []).map((sector, index) => ({
    text: `${sectorName(sector ?? {}, index, t)}: ${timeOrDashes(sector?.sector_time_millis, options)}`,
  }));
  return [
    ...details.map(([label, value]) => ({ text: `${label}: ${value}` })),
    ...(sectors.length > 0 ? [{ text: t('Sectors'), isBold: true }, ...sectors] : []),
  ];
}

/**
 * Joins the bib and the full name, as in "7-Ana". If one of them is missing the hyphen goes too,
 * and with neither the label is NO_VALUE, so it is never empty.
 */
export function participantChartLabel({ bib, name, lastname }: TimeVisualizationRow): string {
  return [trimmedText(bib), `${name ?? ''} ${lastname ?? ''}`.trim()].filter(Boolean).join('-') || NO_VALUE;
}

/**
 * Starts with the participant and an optional status, followed by one colored line per series. The
 * time is bold only where details follow, since it then serves as their heading.
 */
export function timesTooltip(
  row: TimeVisualizationRow,
  series: readonly TimesSeries[],
  options: TextOptions,
): TooltipLine[] {
  const { t } = options;
  const status = row.participant_status ?? row.status;
  return [
    { text: participantChartLabel(row), isBold: true },
    ...(status ? [{ text: t('timeChart.status', { status: t(status) }) }] : []),
    ...series.flatMap(({ name, color, millisOf, detailsOf }) => [
      {
        text: t('timeChart.segmentLine', { segment: name, time: timeOrDashes(millisOf(row), options) }),
        color,
        isBold: detailsOf !== undefined,
      },
      ...(detailsOf?.(row) ?? []),
    ]),
  ];
}

/**
 * Estimated pixels per character. The axis width and the shortening of labels must use the same
 * number, or labels would be cut although they fit, or run out of the axis.
 */
const LETTER_WIDTH = 8.5;

export function chartGeometry(
  rows: readonly TimeVisualizationRow[],
  seriesCount: number,
  isStacked: boolean,
) {
  // Starts from 0, so an empty list gives a length of 0 and, below, the minimum axis width.
  const longestLabel = rows.reduce((longest, row) => Math.max(longest, participantChartLabel(row).length), 0);
  const barsInRow = isStacked ? 1 : Math.max(1, seriesCount);
  // The height of one bar in pixels: about 1000 are shared among all bars, with 10 to 40 for each.
  // 50 stacked rows get 20 pixels each. With 4 grouped series the share would be 5, so each bar
  // gets 10 and the row 40.
  const band = clamp(1000 / (Math.max(1, rows.length) * barsInRow), 10, 40);
  return {
    axisWidth: clamp(LETTER_WIDTH * longestLabel, 80, 264),
    rowHeight: band * barsInRow,
    fontSize: clamp(band * (isStacked ? 0.7 : 1.15), 10, 14),
  };
}

export function truncateLabel(label: string, axisWidth: number): string {
  // At least 6 characters are allowed, so three are left in front of the dots however narrow the
  // axis is.
  const maxLength = Math.max(Math.floor(axisWidth / LETTER_WIDTH), 6);
  return label.length > maxLength ? `${label.slice(0, maxLength - 3)}...` : label;
}

export const OVERSCAN_ROWS = 8;

/**
 * Returns the rows to draw while the pixels from `top` to `bottom` are visible. The range moves in blocks of rows, so
 * that scrolling by one row does not redraw the chart.
 */
export function rowWindow(rowCount: number, rowHeight: number, viewport: { top: number; bottom: number }) {
  const height = rowCount * rowHeight;
  const top = clamp(viewport.top, 0, height);
  // At least one row high, unless that would reach past the end of the chart.
  const bottom = Math.min(Math.max(viewport.bottom, top + rowHeight), height);
  // If the chart has been scrolled out of view, top and bottom can both lie at its end; the
  // visible count is then 1, not 0.
  const visible = Math.max(1, Math.ceil((bottom - top) / rowHeight));
  const block = Math.max(24, Math.ceil(visible / 2));
  const first = Math.max(Math.floor(top / rowHeight) - OVERSCAN_ROWS, 0);
  // Rounds down to a multiple of the block. With rows of 10 pixels and 500 to 1100 visible, the
  // block is 30 and the first row 50 - 8 = 42, which becomes 30. It stays 30 until row 68 is at
  // the top.
  const startIndex = first - (first % block);
  return {
    startIndex,
    endIndex: Math.min(rowCount, Math.ceil(bottom / rowHeight) + OVERSCAN_ROWS + block),
    block,
  };
}
