import { alpha } from '@mui/material/styles';
import type { EChartsCoreOption } from 'echarts/core';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { cohortLabels, type CompetitivenessModel } from '../../domain/results/competitiveness';
import { clamp } from '../../domain/rules/clamp';
import { classifyGenderBucket } from '../../domain/rules/participantStatistics';
import type { ColumnFactoryOptions } from '../../grids/columns/columnModel';
import { tooltipElement, tooltipStyle, type TooltipLine } from '../shared/chartTooltip';

type PlotOptions = Pick<ColumnFactoryOptions, 't' | 'theme' | 'timekeeping' | 'genderMapping'>;
type Area = Record<'x' | 'y' | 'width' | 'height', number>;

const CHART_MARGINS = { top: 6, right: 10, bottom: 22, left: 2 };
/** In seconds, between two labels of the time axis. */
const TICK_STEPS = [1, 2, 5, 10, 15, 30, 60, 120, 300, 600, 900, 1800, 3600, 7200, 14_400, 43_200, 86_400];
const MAX_TICKS = 8;

export function formatRaceTimeOrPlaceholder(
  timekeeping: string | null | undefined,
  millis: number | null,
): string {
  return millis !== null && millis > 0 ? formatRaceTime(timekeeping, millis) : '--:--';
}

export function competitivenessOption(model: CompetitivenessModel, options: PlotOptions): EChartsCoreOption {
  const { palette } = options.theme;
  const customValues = timeTicks(model);
  return {
    grid: CHART_MARGINS,
    xAxis: {
      type: 'value',
      min: model.domainMin,
      max: model.domainMax,
      axisLine: { show: false },
      axisTick: { show: false, customValues },
      splitLine: { lineStyle: { color: palette.divider } },
      axisLabel: {
        customValues,
        fontSize: 10,
        color: palette.text.secondary,
        hideOverlap: true,
        formatter: (millis: number) => formatRaceTimeOrPlaceholder(options.timekeeping, millis),
      },
    },
    yAxis: { type: 'value', show: false },
    tooltip: {
      ...tooltipStyle(options.theme),
      show: model.hasEnoughData,
      position: ([x, y]: [number, number]) => [x + 16, y + 16],
      formatter: () => tooltipElement(distributionLines(model, options)),
    },
    series: {
      type: 'custom',
      data: [[model.domainMin, 0]],
      renderItem: ({ coordSys }: { coordSys: Area }) => ({
        type: 'group',
        children: plotShapes(model, coordSys, options).map((shape) => ({ ...shape, emphasisDisabled: true })),
      }),
    },
  };
}

function timeTicks({ domainMin, domainMax }: CompetitivenessModel): number[] {
  const span = domainMax - domainMin;
  const step =
    TICK_STEPS.map((seconds) => seconds * 1000).find((millis) => span / millis <= MAX_TICKS) ?? span;
  const first = Math.ceil(domainMin / step) * step;
  const ticks = Array.from({ length: MAX_TICKS + 1 }, (_, index) => first + index * step);
  return first > domainMax ? [domainMin] : ticks.filter((tick) => tick <= domainMax);
}

function distributionLines(
  model: CompetitivenessModel,
  { t, timekeeping, genderMapping = null }: PlotOptions,
): TooltipLine[] {
  const time = (millis: number | null) => formatRaceTimeOrPlaceholder(timekeeping, millis);
  return [
    { text: cohortLabels(model, t, genderMapping).cohortLabel, isBold: true },
    { text: t('Winner: {{time}}', { time: time(model.winnerTime) }) },
    {
      text: t('Middle 50% finished between {{from}} and {{to}}', {
        from: time(model.q1),
        to: time(model.q3),
      }),
    },
    { text: t('Median finisher: {{time}}', { time: time(model.median) }) },
    { text: t('Last finisher: {{time}}', { time: time(model.max) }) },
  ];
}

function boxColors(
  { scope, cohortKey }: CompetitivenessModel,
  { theme: { palette }, genderMapping }: PlotOptions,
) {
  const gender = scope === 'GENDER' ? classifyGenderBucket(cohortKey, genderMapping) : 'UNKNOWN';
  const { female, male } = palette.genderColors;
  if (gender === 'FEMALE') return { fill: alpha(female, 0.26), stroke: alpha(female, 0.72) };
  if (gender === 'MALE') return { fill: alpha(male, 0.24), stroke: alpha(male, 0.72) };
  return { fill: alpha(palette.primary.main, 0.22), stroke: alpha(palette.primary.main, 0.68) };
}

/** From back to front. The last shape is transparent and receives the pointer events. */
function plotShapes(model: CompetitivenessModel, area: Area, options: PlotOptions): object[] {
  const { palette } = options.theme;
  const middle = area.y + area.height / 2;
  const bar = (x: number, width: number, height: number, r: number, style: object) => ({
    type: 'rect',
    shape: { x, y: middle - height / 2, width, height, r },
    style,
  });
  const trackHeight = clamp(area.height * 0.42, 24, 36);
  const track = bar(area.x, area.width, trackHeight, trackHeight / 2, {
    fill: alpha(palette.text.secondary, 0.14),
  });
  if (!model.hasEnoughData) return [track];

  const xOf = (millis: number | null, inset = 0) => {
    const share = (Number(millis) - model.domainMin) / (model.domainMax - model.domainMin);
    return area.x + clamp(share * area.width, inset, area.width - inset);
  };
  const stroke = (millis: number | null, height: number, fill: string) =>
    bar(xOf(millis) - 1, 2, height, 1, { fill });
  const boxHeight = clamp(area.height * 0.3, 18, 28);
  const capHeight = clamp(area.height * 0.18, 8, 14);
  const white = alpha('#fff', 0.78);
  return [
    track,
    bar(xOf(model.min), xOf(model.max) - xOf(model.min), 2, 1, { fill: white }),
    stroke(model.min, capHeight, white),
    stroke(model.max, capHeight, white),
    bar(xOf(model.q1), Math.max(2, xOf(model.q3) - xOf(model.q1)), boxHeight, 8, {
      ...boxColors(model, options),
      lineWidth: 1.5,
    }),
    stroke(model.median, boxHeight - 4, palette.warning.light),
    {
      type: 'circle',
      shape: { cx: xOf(model.winnerTime, 7), cy: middle, r: 4.6 },
      style: { fill: palette.warning.main, stroke: alpha('#fff', 0.92), lineWidth: 2 },
    },
    { ...bar(area.x, area.width, area.height, 0, { fill: 'transparent' }), cursor: 'default' },
  ];
}
