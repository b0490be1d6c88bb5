import { BarChart, CustomChart } from 'echarts/charts';
import { GridComponent, TooltipComponent } from 'echarts/components';
import { init, use as register, type EChartsCoreOption, type EChartsType } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';

register([BarChart, CustomChart, GridComponent, TooltipComponent, SVGRenderer]);

interface ChartProps {
  label: string;
  /** The chart is redrawn whenever this object is replaced. */
  option: EChartsCoreOption;
  height: number;
  hidesTooltip?: boolean;
  onDoubleClick?: (dataIndex: number) => void;
}

export function Chart({ label, option, height, hidesTooltip = false, onDoubleClick }: ChartProps) {
  const element = useRef<HTMLDivElement>(null);
  const chart = useRef<EChartsType>(null);
  const [width, setWidth] = useState(0);

  useLayoutEffect(() => {
    const container = element.current!;
    const observer = new ResizeObserver(() => setWidth(container.clientWidth));
    observer.observe(container);
    return () => {
      observer.disconnect();
      chart.current?.dispose();
      chart.current = null;
    };
  }, []);

  useLayoutEffect(() => {
    if (width === 0) return;
    chart.current ??= init(element.current, undefined, { width, height });
    // `lazyUpdate` delays drawing until `resize` is called, so that the chart is not drawn twice.
    chart.current.setOption({ animation: false, ...option }, { notMerge: true, lazyUpdate: true });
    chart.current.resize({ width, height });
  }, [option, width, height]);

  useEffect(() => {
    chart.current?.off('dblclick').on('dblclick', ({ dataIndex }) => onDoubleClick?.(dataIndex));
    if (hidesTooltip) chart.current?.dispatchAction({ type: 'hideTip' });
  });

  const pointerEvents = hidesTooltip ? 'none' : undefined;
  return (
    <div
      ref={element}
      role="img"
      aria-label={label}
      style={{ height, contain: 'inline-size', pointerEvents }}
    />
  );
}
