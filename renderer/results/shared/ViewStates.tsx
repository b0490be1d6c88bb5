import { Alert, Box, Button, CircularProgress, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { DemographicsFilter } from '../../domain/rules/participantStatistics';
import { EmptyStateCard } from '../../grids/panels/EmptyStateCard';
import { statisticsFilterSummaryLines } from '../../grids/statistics/statisticsFilters';
import { settings } from '../../settings';

export function LoadingRow({ text, height }: { text: string; height?: number }) {
  return (
    <Box
      role="status"
      sx={{ display: 'flex', alignItems: 'center', justifyContent: 'center', gap: 1.5, p: 2, height }}
    >
      <CircularProgress size={20} aria-label={text} />
      <Typography color="textSecondary">{text}</Typography>
    </Box>
  );
}

interface ReadFailureProps {
  text: string;
  hint?: string;
  /** Use "warning" if older data is still visible, and otherwise "error". */
  severity?: 'error' | 'warning';
  onRetry: () => unknown;
}

export function ReadFailure({ text, hint, severity = 'error', onRetry }: ReadFailureProps) {
  const { t } = useTranslation();
  return (
    <Alert
      severity={severity}
      action={
        <Button color="inherit" size="small" onClick={() => void onRetry()}>
          {t('Retry')}
        </Button>
      }
    >
      <div>{text}</div>
      {hint}
    </Alert>
  );
}

export function NoMatchCard({ filter }: { filter: DemographicsFilter }) {
  const { t } = useTranslation();
  return (
    <EmptyStateCard
      title={t('No participants match the selected demographics filter')}
      subtitle={statisticsFilterSummaryLines({ demographicsFilter: filter, t }).join(' · ')}
    />
  );
}

export function NoSegmentsCard({ title, subtitle }: { title: string; subtitle: string }) {
  return (
    <EmptyStateCard
      title={title}
      subtitle={subtitle}
      helpLink={`${settings.helpUrl}/understanding-segments`}
    />
  );
}
