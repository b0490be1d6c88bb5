import type { EChartsCoreOption } from 'echarts/core';
import { MINUTE } from '../../domain/formats/calendar';
import type { ColumnFactoryOptions } from '../../grids/columns/columnModel';
import { tooltipElement, tooltipStyle } from '../shared/chartTooltip';
import {
  truncateLabel,
  participantChartLabel,
  timesTooltip,
  type chartGeometry,
  type TimesSeries,
} from './timesChartModel';
import type { TimeVisualizationRow } from './timeVisualizationModel';

/** In pixels. The top margin contains the time axis and its name. */
export const CHART_MARGINS = { top: 60, right: 16, bottom: 24 };

interface Bars {
  rows: readonly TimeVisualizationRow[];
  series: readonly TimesSeries[];
  isStacked: boolean;
  geometry: ReturnType<typeof chartGeometry>;
}

interface HoveredBar {
  dataIndex: number;
  seriesIndex: number;
}

export function timesChartOption(
  { rows, series, isStacked, geometry }: Bars,
  options: ColumnFactoryOptions,
): EChartsCoreOption {
  const { t, theme } = options;
  const { axisWidth, fontSize } = geometry;
  const color = theme.palette.text.primary;
  const tooltipOf = (hovered: HoveredBar | HoveredBar[]) =>
    Array.isArray(hovered)
      ? timesTooltip(rows[hovered[0]!.dataIndex]!, series, options)
      : timesTooltip(rows[hovered.dataIndex]!, [series[hovered.seriesIndex]!], options);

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
      // Row indexes instead of labels, because two participants may have the same label.
      data: rows.map((_, index) => String(index)),
      axisTick: { show: false },
      axisLabel: {
        color,
        fontSize,
        interval: 0,
        formatter: (index: string) => truncateLabel(participantChartLabel(rows[Number(index)]!), axisWidth),
      },
    },
    tooltip: {
      ...tooltipStyle(theme),
      trigger: series.some(({ detailsOf }) => detailsOf) ? 'item' : 'axis',
      axisPointer: { type: 'shadow' },
      formatter: (hovered: HoveredBar | HoveredBar[]) => tooltipElement(tooltipOf(hovered)),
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
