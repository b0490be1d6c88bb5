/*
 * Draws the bar chart of the times, together with chips that show or hide each series and one that
 * switches between stacked and grouped bars. These choices are stored in the tab's values, from
 * which TimesChart derives the shown series on every change. Bars then draws only the rows near
 * the visible area, fills the rest of the height with padding, and asks for more rows when the end
 * comes near.
 */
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
import type { TimeVisualizationRow } from './timeVisualizationModel';
import { useVirtualChartRows } from './useVirtualChartRows';

interface BarsProps {
  rows: readonly TimeVisualizationRow[];
  series: readonly TimesSeries[];
  /** Undefined while a request is running, and once all rows are loaded. */
  onLoadMoreRows: (() => void) | undefined;
  loadingMoreRows: boolean;
}

interface TimesChartProps extends BarsProps {
  /** The tab that stores which series are shown, and whether their bars are stacked. */
  tabId: string;
  placeholder: ReactNode;
  noSeriesText: string;
}

/** Shows a row of bars for each participant, with one bar per segment or lap. */
export function TimesChart({ tabId, series, placeholder, noSeriesText, ...bars }: TimesChartProps) {
  const { t } = useTranslation();
  const [tabValues, setTabValues] = useTabValues<Record<string, unknown>>(tabId);
  // Anything but 'separate' counts as stacked, so a tab without a stored choice starts with
  // stacked bars.
  const isStacked = tabValues.visualizationMode !== 'separate';
  // A stored choice wins over the default. With nothing stored, a series with isHiddenAtFirst
  // becomes false and is left out; once its chip stores true, it is shown. A series without that
  // flag is shown until false is stored.
  const shown = useMemo(
    () => series.filter(({ name, isHiddenAtFirst }) => (tabValues[name] ?? !isHiddenAtFirst) !== false),
    [series, tabValues],
  );

  // Applies when the operator has switched off every series. The placeholder takes precedence over
  // it below, because missing rows cannot be solved by enabling a label.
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
              onClick={() => setTabValues({ [each.name]: !shown.includes(each) })}
            />
          ))}
        </Box>
        <Chip
          size="small"
          variant="outlined"
          aria-pressed={isStacked}
          icon={isStacked ? <StackedIcon /> : <GroupedIcon />}
          label={isStacked ? t('Stacked View') : t('Grouped View')}
          onClick={() => setTabValues({ visualizationMode: isStacked ? 'separate' : 'stacked' })}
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
  loadingMoreRows,
}: BarsProps & { isStacked: boolean }) {
  const options = useColumnOptions();
  // Measured over all loaded rows, not just the drawn ones. Otherwise the row height and the label
  // width would change while scrolling, and the padding would no longer match.
  const geometry = useMemo(
    () => chartGeometry(rows, series.length, isStacked),
    [rows, series.length, isStacked],
  );
  const { rowHeight } = geometry;
  // The row height feeds the calculation of the visible range, so the geometry has to be known
  // before this call.
  const { viewportRef, startIndex, endIndex, isScrolling, isNearEnd } = useVirtualChartRows(
    rows.length,
    rowHeight,
  );
  // Only the slice is passed on, so the chart counts its rows from 0. The double click handler
  // adds startIndex to get back to the right participant: bar 5 of a slice that starts at 30 is
  // row 35.
  const option = useMemo(
    () => timesChartOption({ rows: rows.slice(startIndex, endIndex), series, isStacked, geometry }, options),
    [rows, startIndex, endIndex, series, isStacked, geometry, options],
  );
  // The callback is a dependency as well: it is undefined during a request, and when it returns
  // while the end is still near, the next rows are requested without further scrolling.
  useEffect(() => {
    if (isNearEnd) onLoadMoreRows?.();
  }, [isNearEnd, onLoadMoreRows]);

  // Stands in for the rows that are not drawn, so that the scroll height stays the same. With 150
  // rows of 10 pixels and the range 30 to 148, the padding is 300 above and 20 below, and the
  // drawn rows take up 1180: 1500 in total.
  const spacers = { paddingTop: startIndex * rowHeight, paddingBottom: (rows.length - endIndex) * rowHeight };
  return (
    // Prevents the browser from scrolling the page when bars are redrawn.
    <div ref={viewportRef} style={{ ...spacers, overflowAnchor: 'none' }}>
      <Chart
        label={options.t('Bar Chart View')}
        option={option}
        height={(endIndex - startIndex) * rowHeight + CHART_MARGINS.top + CHART_MARGINS.bottom}
        hidesTooltip={isScrolling}
        onDoubleClick={(index) => openParticipant(rows[startIndex + index]!)}
      />
      {loadingMoreRows && <LoadingRow text={options.t('Loading participants…')} />}
    </div>
  );
}
