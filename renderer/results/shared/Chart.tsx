import { BarChart, CustomChart } from 'echarts/charts';
import { GridComponent, TooltipComponent } from 'echarts/components';
import { init, use as register, type EChartsCoreOption, type EChartsType } from 'echarts/core';
import { SVGRenderer } from 'echarts/renderers';
import { useEffect, useLayoutEffect, useRef, useState } from 'react';

register([BarChart, CustomChart, GridComponent, TooltipComponent, SVGRenderer]);

interface ChartProps {
  label: string;
  /** Drawn again whenever it is another record. */
  option: EChartsCoreOption;
  height: number;
  /** Shows no tooltip. */
  isMuted?: boolean;
  onDoubleClick?: (dataIndex: number) => void;
}

/** A chart as wide as its place. */
export function Chart({ label, option, height, isMuted = false, onDoubleClick }: ChartProps) {
  const element = useRef<HTMLDivElement>(null);
  const chart = useRef<EChartsType>(null);
  const [width, setWidth] = useState(0);

  useLayoutEffect(() => {
    const place = element.current!;
    const sizes = new ResizeObserver(() => setWidth(place.clientWidth));
    sizes.observe(place);
    return () => {
      sizes.disconnect();
      chart.current?.dispose();
      chart.current = null;
    };
  }, []);

  useLayoutEffect(() => {
    if (width === 0) return;
    chart.current ??= init(element.current, undefined, { width, height });
    // A lazy option is drawn by the resize, so that both together draw once.
    chart.current.setOption({ animation: false, ...option }, { notMerge: true, lazyUpdate: true });
    chart.current.resize({ width, height });
  }, [option, width, height]);

  useEffect(() => {
    chart.current?.off('dblclick').on('dblclick', ({ dataIndex }) => onDoubleClick?.(dataIndex));
    if (isMuted) chart.current?.dispatchAction({ type: 'hideTip' });
  });

  const pointerEvents = isMuted ? 'none' : undefined;
  return (
    <div
      ref={element}
      role="img"
      aria-label={label}
      style={{ height, contain: 'inline-size', pointerEvents }}
    />
  );
}
