import Box from '@mui/material/Box';
import { useTheme } from '@mui/material/styles';
import ToggleButton from '@mui/material/ToggleButton';
import ToggleButtonGroup from '@mui/material/ToggleButtonGroup';
import Typography from '@mui/material/Typography';
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import {
  buildPassingCountSlices,
  buildPassingDeviceSlices,
  type ChartSlice,
} from '../../domain/rules/passingCharts';
import type { EventPassingsSummary } from '../../domain/rules/passingClassification';
import { DonutChartCard } from '../../grids/statistics/DonutChartCard';
import { useTabState } from '../../tabs/tabMemory';

interface PassingsChartProps {
  summary: EventPassingsSummary;
  loading?: boolean;
}

export const DevicesContributionChart = memo(function DevicesContributionChart({
  summary,
  loading,
}: PassingsChartProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  return (
    <PassingsDonut
      title={t('Devices contribution')}
      data={buildPassingDeviceSlices({ counts: summary.deviceCounts, t, theme })}
      emptyLabel={loading ? t('Loading devices contribution...') : t('No device contribution available')}
    />
  );
});

export const PassingsCompositionChart = memo(function PassingsCompositionChart({
  summary,
  loading,
}: PassingsChartProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const [mode, setMode] = useTabState<'source' | 'status'>('passings composition', 'source');
  const counts = mode === 'source' ? summary.sourceCounts : summary.statusCounts;
  return (
    <PassingsDonut
      title={t('Passings composition')}
      data={buildPassingCountSlices({ counts, mode, t, theme })}
      emptyLabel={loading ? t('Loading passings composition...') : t('No passings available')}
      controls={
        <ToggleButtonGroup
          exclusive
          fullWidth
          size="small"
          value={mode}
          onChange={(_event, chosen: typeof mode | null) => setMode(chosen ?? mode)}
          sx={{ '& button': { py: 0.25, fontSize: 11 } }}
        >
          <ToggleButton value="source">{t('Source')}</ToggleButton>
          <ToggleButton value="status">{t('Status')}</ToggleButton>
        </ToggleButtonGroup>
      }
    />
  );
});

interface PassingsDonutProps {
  title: string;
  data: ChartSlice[];
  emptyLabel: string;
  controls?: ReactNode;
}

function PassingsDonut({ title, data, emptyLabel, controls }: PassingsDonutProps) {
  const { t } = useTranslation();
  return (
    <Box role="group" aria-label={title} sx={{ flex: '1 1 300px', minWidth: 264, maxWidth: 320 }}>
      <Typography variant="overline" component="h2" sx={{ color: 'text.secondary', lineHeight: 1.6 }}>
        {title}
      </Typography>
      {data.length === 0 && <Typography sx={{ color: 'text.secondary' }}>{emptyLabel}</Typography>}
      <DonutChartCard data={data} totalLabel={t('Passings')} controls={controls} height={150} />
    </Box>
  );
}
