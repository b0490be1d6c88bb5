/*
 * Draws a small donut chart with ECharts and hands back two functions: one that shows a set of
 * items and one that disposes of the chart. The chart is created once for the element, and each
 * later call to show replaces the options and the click handler on that same instance. Slices,
 * tooltips and clicks share the order of the items, so an index from ECharts leads back to its
 * item.
 */
import { PieChart } from 'echarts/charts';
import { TooltipComponent } from 'echarts/components';
import { init, use as register } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';
import type { ChartItem } from './chartItems';

// The core build of ECharts has no chart types or renderers of its own, so these must be
// registered before init draws a pie.
register([PieChart, TooltipComponent, SVGRenderer]);

export interface DonutData {
  items: readonly ChartItem[];
  selectedId: string | null;
  onClick?: (id: string) => void;
}

export function createDonut(element: HTMLElement) {
  const chart = init(element, undefined, { width: 128, height: 128 });

  return {
    show({ items, selectedId, onClick }: DonutData) {
      chart.setOption({
        animationDuration: 250,
        tooltip: {
          formatter: ({ dataIndex }: { dataIndex: number }) => tooltipElement(items[dataIndex]!),
          confine: false,
          appendTo: 'body',
        },
        series: [
          {
            type: 'pie',
            center: [64, 64],
            radius: [36, 58],
            padAngle: items.filter(({ value }) => value > 0).length > 1 ? 1 : 0,
            cursor: onClick ? 'pointer' : 'default',
            label: { show: false },
            labelLine: { show: false },
            emphasis: { scaleSize: 1 },
            data: items.map((item) => slice(item, selectedId)),
          },
        ],
      });
      // Handlers add up in ECharts. Without this, a second call to show would leave the old
      // handler active, with its outdated items.
      chart.off('click');
      if (onClick) chart.on('click', ({ dataIndex }) => onClick(items[dataIndex]!.id));
    },
    dispose: () => chart.dispose(),
  };
}

function slice({ id, label, value, color }: ChartItem, selectedId: string | null) {
  // With no selection every slice is opaque. With 'FINISH' selected, that slice gets a white
  // border and the others fade to 0.35.
  const isSelected = id === selectedId;
  return {
    name: label,
    value,
    itemStyle: {
      color,
      borderRadius: 3,
      borderColor: isSelected ? '#fff' : undefined,
      borderWidth: isSelected ? 1 : 0,
      opacity: selectedId === null || isSelected ? 1 : 0.35,
    },
  };
}

/** An element instead of HTML text, because labels can contain text that people typed. */
function tooltipElement({ label, tooltip }: ChartItem): HTMLElement {
  const element = document.createElement('div');
  element.style.whiteSpace = 'pre-line';
  element.textContent = tooltip ? `${label}\n${tooltip}` : label;
  return element;
}
