import type { EChartsCoreOption } from 'echarts/core';
import { MINUTE } from '../../domain/formats/calendar';
import type { ColumnFactoryOptions } from '../../grids/columns/columnModel';
import { tooltipElement, tooltipLook } from '../shared/chartTooltip';
import {
  cutLabel,
  participantChartLabel,
  timesTooltip,
  type chartGeometry,
  type TimesSeries,
} from './timesChartModel';
import type { TimesRow } from './timeVisualizationModel';

/** Above the bars stands the time axis with its name. */
export const CHART_MARGINS = { top: 60, right: 16, bottom: 24 };

interface Bars {
  rows: readonly TimesRow[];
  series: readonly TimesSeries[];
  isStacked: boolean;
  geometry: ReturnType<typeof chartGeometry>;
}

interface PointedBar {
  dataIndex: number;
  seriesIndex: number;
}

export function timesChartOption(
  { rows, series, isStacked, geometry }: Bars,
  look: ColumnFactoryOptions,
): EChartsCoreOption {
  const { t, theme } = look;
  const { axisWidth, fontSize } = geometry;
  const color = theme.palette.text.primary;
  const tooltipOf = (pointed: PointedBar | PointedBar[]) =>
    Array.isArray(pointed)
      ? timesTooltip(rows[pointed[0]!.dataIndex]!, series, look)
      : timesTooltip(rows[pointed.dataIndex]!, [series[pointed.seriesIndex]!], look);

  return {
    grid: { ...CHART_MARGINS, left: axisWidth, outerBoundsMode: 'none' },
    xAxis: {
      type: 'value',
      position: 'top',
      min: 0,
      name: t('Time (minutes)'),
      nameLocation: 'middle',
      nameGap: 30,
      nameTextStyle: { color, fontSize: 14 },
      axisLabel: { color },
      splitLine: { lineStyle: { color: theme.palette.divider } },
    },
    yAxis: {
      type: 'category',
      inverse: true,
      // Not by their labels: two participants may have the same one.
      data: rows.map((_, index) => String(index)),
      axisTick: { show: false },
      axisLabel: {
        color,
        fontSize,
        interval: 0,
        formatter: (index: string) => cutLabel(participantChartLabel(rows[Number(index)]!), axisWidth),
      },
    },
    tooltip: {
      ...tooltipLook(theme),
      trigger: series.some(({ detailsOf }) => detailsOf) ? 'item' : 'axis',
      axisPointer: { type: 'shadow' },
      formatter: (pointed: PointedBar | PointedBar[]) => tooltipElement(tooltipOf(pointed)),
    },
    series: series.map(({ color: barColor, millisOf }) => ({
      type: 'bar',
      stack: isStacked ? 'all' : undefined,
      barCategoryGap: isStacked ? '24%' : '16%',
      barGap: '20%',
      itemStyle: { color: barColor, borderRadius: 4 },
      emphasis: { disabled: true },
      data: rows.map((row) => Math.max(0, millisOf(row) ?? 0) / MINUTE),
    })),
  };
}
