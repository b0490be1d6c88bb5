/*
 * Shows a donut chart with a label in its centre and a scrollable legend beside it. The card
 * filters the items once for the legend and again for the ring, and both report clicks through the
 * same function, so selecting works alike in either place. The selection is owned by the parent
 * and comes back as selectedItemId. The chart itself lives outside React: Donut creates it after a
 * dynamic import, redraws it after renders and disposes of it on unmount.
 */
import { alpha, Box, ButtonBase, Tooltip, Typography } from '@mui/material';
import { useEffect, useRef, useState, type ReactNode } from 'react';
import { pageLocale } from '../../domain/formats/pageLocale';
import { percentageText, type ChartItem } from './chartItems';
import type { createDonut, DonutData } from './donutChart';

interface DonutChartCardProps {
  data: readonly ChartItem[];
  centerLabel?: string | null;
  centerValue?: number | null;
  totalLabel?: string;
  controls?: ReactNode;
  maxWidth?: number;
  height?: number;
  selectedItemId?: string | null;
  /** The id is null if the click deselects the item. */
  onItemClick?: (id: string | null, item: ChartItem) => void;
}

export function DonutChartCard(props: DonutChartCardProps) {
  const { data, centerLabel, centerValue, totalLabel, controls, maxWidth = 320, height = 220 } = props;
  const { selectedItemId = null, onItemClick } = props;
  // Items without a positive value get neither a slice nor a legend row. If none is left, the card
  // renders nothing.
  const listed = data.filter((item) => item.value > 0);
  if (listed.length === 0) return null;

  // Excluded items stay in the legend but are missing from the ring and the total. With values 6
  // and 4 and an excluded 3, the legend has three rows and the total is 10.
  const drawn = listed.filter((item) => !item.excludeFromChart);
  const total = drawn.reduce((sum, item) => sum + item.value, 0);
  // A click on the selected item reports null, which deselects it. Without onItemClick this is
  // undefined, and the legend rows then render as plain elements.
  const choose = onItemClick
    ? (item: ChartItem) => onItemClick(item.id === selectedItemId ? null : item.id, item)
    : undefined;
  // Only a short legend is centred. Centred content that overflows a flex container sticks out at
  // the top, where scrolling cannot reach it.
  const isCentred = !controls && listed.length <= 4;

  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5, width: '100%', maxWidth, height }}>
      <Box sx={{ position: 'relative', flexShrink: 0, width: 128, height: 128 }}>
        <Donut
          items={drawn}
          selectedId={selectedItemId}
          onClick={choose && ((id) => choose(drawn.find((item) => item.id === id)!))}
        />
        <ChartCenterLabel
          label={shortLabel(centerLabel?.trim() || totalLabel || '')}
          value={typeof centerValue === 'number' && Number.isFinite(centerValue) ? centerValue : total}
        />
      </Box>
      <Box sx={{ flex: 1, minWidth: 0, height: '100%', display: 'flex', flexDirection: 'column', gap: 0.75 }}>
        {controls}
        <Box
          sx={{
            flex: 1,
            minHeight: 0,
            overflowY: 'auto',
            display: 'flex',
            flexDirection: 'column',
            justifyContent: isCentred ? 'center' : 'flex-start',
          }}
        >
          {listed.map((item) => (
            <LegendRow
              key={item.id}
              item={item}
              isSelected={item.id === selectedItemId}
              isDimmed={selectedItemId !== null && item.id !== selectedItemId}
              onClick={choose && (() => choose(item))}
            />
          ))}
        </Box>
      </Box>
    </Box>
  );
}

/**
 * The result has at most 12 characters: "Participants" has exactly 12 and stays, while
 * "Demonstration" becomes "Demonstra...".
 */
function shortLabel(label: string): string {
  return label.length > 12 ? `${label.slice(0, 9)}...` : label;
}

/**
 * Lies on top of the donut, so it ignores the pointer and lets clicks and hovering through to the
 * slices. Values from 10,000 get a smaller font to fit into the hole.
 */
function ChartCenterLabel({ label, value }: { label: string; value: number }) {
  return (
    <svg width={128} height={128} style={{ position: 'absolute', inset: 0, pointerEvents: 'none' }}>
      <g fill="currentColor" textAnchor="middle">
        <text x={64} y={59} fontSize={11} fontWeight={700}>
          {label}
        </text>
        <text x={64} y={78} fontSize={value < 10_000 ? 20 : 16} fontWeight={800}>
          {value.toLocaleString(pageLocale())}
        </text>
      </g>
    </svg>
  );
}

/** The chart library is loaded when the first donut chart is shown. */
function Donut(donut: DonutData) {
  const element = useRef<HTMLDivElement>(null);
  const [chart, setChart] = useState<ReturnType<typeof createDonut> | null>(null);

  // The import can finish after the unmount. In that case isGone prevents a chart from being
  // created on a removed element; otherwise the cleanup disposes of the created chart. Setting the
  // state triggers the render after which the effect below draws for the first time.
  useEffect(() => {
    let created: ReturnType<typeof createDonut> | undefined;
    let isGone = false;
    void import('./donutChart').then(({ createDonut }) => {
      if (isGone) return;
      created = createDonut(element.current!);
      setChart(created);
    });
    return () => {
      isGone = true;
      created?.dispose();
    };
  }, []);

  // Has no dependency list because the props object is new on every render. Until the chart is
  // loaded, this does nothing.
  useEffect(() => {
    chart?.show(donut);
  });

  return <div ref={element} style={{ width: 128, height: 128 }} />;
}

interface LegendRowProps {
  item: ChartItem;
  isSelected: boolean;
  isDimmed: boolean;
  onClick?: () => void;
}

/**
 * Without a click handler the row becomes a disabled div. MUI turns off pointer events on disabled
 * buttons, so they are switched on again explicitly; otherwise the tooltip would not appear.
 */
function LegendRow({ item, isSelected, isDimmed, onClick }: LegendRowProps) {
  return (
    <Tooltip title={item.tooltip ?? ''}>
      <ButtonBase
        component={onClick ? 'button' : 'div'}
        disabled={!onClick}
        aria-pressed={onClick && isSelected}
        onClick={onClick}
        sx={{
          display: 'flex',
          alignItems: 'center',
          gap: 0.75,
          width: '100%',
          minHeight: 24,
          px: 0.75,
          border: '1px solid',
          borderColor: isSelected ? item.color : 'transparent',
          borderRadius: 1,
          bgcolor: isSelected ? alpha(item.color, 0.12) : undefined,
          opacity: isDimmed ? 0.65 : 1,
          textAlign: 'left',
          pointerEvents: 'auto',
        }}
      >
        <Box sx={{ width: 9, height: 9, flexShrink: 0, borderRadius: '50%', bgcolor: item.color }} />
        <Typography variant="caption" noWrap sx={{ flex: 1 }}>
          {item.label}
        </Typography>
        <Typography variant="caption" sx={{ fontWeight: 700 }}>
          {item.value.toLocaleString(pageLocale())}
        </Typography>
        <Typography variant="caption" color="textSecondary" sx={{ minWidth: 36, textAlign: 'right' }}>
          {percentageText(item.percentage)}
        </Typography>
      </ButtonBase>
    </Tooltip>
  );
}
