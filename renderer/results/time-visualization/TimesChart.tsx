import GroupedIcon from '@mui/icons-material/AlignHorizontalLeftRounded';
import StackedIcon from '@mui/icons-material/TableRowsRounded';
import { Box, Chip, Typography } from '@mui/material';
import { useEffect, useMemo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { openParticipant } from '../../participants/openParticipant';
import { useTabValues } from '../../tabs/useTabValues';
import { Chart } from '../shared/Chart';
import { useColumnOptions } from '../shared/useColumnOptions';
import { LoadingRow } from '../shared/ViewStates';
import { chartGeometry, type TimesSeries } from './timesChartModel';
import { CHART_MARGINS, timesChartOption } from './timesChartOption';
import type { TimesRow } from './timeVisualizationModel';
import { useVirtualChartRows } from './useVirtualChartRows';

interface BarsProps {
  rows: readonly TimesRow[];
  series: readonly TimesSeries[];
  /** Absent while there are no more rows to ask for, or a request is on its way. */
  onLoadMoreRows: (() => void) | undefined;
  isLoadingMore: boolean;
}

interface TimesChartProps extends BarsProps {
  /** The tab that keeps which series are shown, and how. */
  tabId: string;
  /** Stands in place of the bars: why there are none. */
  placeholder: ReactNode;
  noSeriesText: string;
}

/** One row of bars for each participant, one bar for each segment or lap. */
export function TimesChart({ tabId, series, placeholder, noSeriesText, ...bars }: TimesChartProps) {
  const { t } = useTranslation();
  const [kept, keep] = useTabValues<Record<string, unknown>>(tabId);
  const isStacked = kept.visualizationMode !== 'separate';
  const shown = useMemo(
    () => series.filter(({ name, isHiddenAtFirst }) => (kept[name] ?? !isHiddenAtFirst) !== false),
    [series, kept],
  );

  const noSeries = shown.length === 0 && (
    <Typography
      color="textSecondary"
      sx={{ p: 6, textAlign: 'center', border: '1px dashed', borderRadius: 2 }}
    >
      {noSeriesText}
    </Typography>
  );
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 2 }}>
        <Box sx={{ flex: 1, display: 'flex', flexWrap: 'wrap', gap: 0.75 }}>
          {series.map((each) => (
            <SeriesToggleChip
              key={each.name}
              series={each}
              isActive={shown.includes(each)}
              onClick={() => keep({ [each.name]: !shown.includes(each) })}
            />
          ))}
        </Box>
        <Chip
          size="small"
          variant="outlined"
          aria-pressed={isStacked}
          icon={isStacked ? <StackedIcon /> : <GroupedIcon />}
          label={isStacked ? t('Stacked View') : t('Grouped View')}
          onClick={() => keep({ visualizationMode: isStacked ? 'separate' : 'stacked' })}
        />
      </Box>
      {placeholder || noSeries || <Bars {...bars} series={shown} isStacked={isStacked} />}
    </>
  );
}

function SeriesToggleChip({
  series,
  isActive,
  onClick,
}: {
  series: TimesSeries;
  isActive: boolean;
  onClick: () => void;
}) {
  const dot = { width: 10, height: 10, marginLeft: 8, borderRadius: '50%', opacity: isActive ? 1 : 0.3 };
  return (
    <Chip
      size="small"
      variant="outlined"
      aria-pressed={isActive}
      icon={<span style={{ ...dot, background: series.color }} />}
      label={isActive ? series.name : <s>{series.name}</s>}
      onClick={onClick}
    />
  );
}

function Bars({
  rows,
  series,
  isStacked,
  onLoadMoreRows,
  isLoadingMore,
}: BarsProps & { isStacked: boolean }) {
  const look = useColumnOptions();
  const geometry = useMemo(
    () => chartGeometry(rows, series.length, isStacked),
    [rows, series.length, isStacked],
  );
  const { rowHeight } = geometry;
  const { viewportRef, start, end, isScrolling, isNearEnd } = useVirtualChartRows(rows.length, rowHeight);
  const option = useMemo(
    () => timesChartOption({ rows: rows.slice(start, end), series, isStacked, geometry }, look),
    [rows, start, end, series, isStacked, geometry, look],
  );
  useEffect(() => {
    if (isNearEnd) onLoadMoreRows?.();
  }, [isNearEnd, onLoadMoreRows]);

  const spacers = { paddingTop: start * rowHeight, paddingBottom: (rows.length - end) * rowHeight };
  return (
    // The browser would follow a bar that is drawn anew, and scroll by itself.
    <div ref={viewportRef} style={{ ...spacers, overflowAnchor: 'none' }}>
      <Chart
        label={look.t('Bar Chart View')}
        option={option}
        height={(end - start) * rowHeight + CHART_MARGINS.top + CHART_MARGINS.bottom}
        isMuted={isScrolling}
        onDoubleClick={(index) => openParticipant(rows[start + index]!)}
      />
      {isLoadingMore && <LoadingRow text={look.t('Loading participants…')} />}
    </div>
  );
}
