import { Box, Card, Typography, useTheme } from '@mui/material';
import type { TFunction } from 'i18next';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { pageLocale } from '../../domain/formats/pageLocale';
import { cohortLabels, type CompetitivenessModel } from '../../domain/results/competitiveness';
import { Chart } from '../shared/Chart';
import { competitivenessOption, formatRaceTimeOrPlaceholder } from './competitivenessPlot';

/** Shows how close the finish times of a group of participants are. */
export function CompetitivenessChart({ model }: { model: CompetitivenessModel }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { eventConfig } = useAppConfiguration();
  const { timekeeping, gender_mapping: genderMapping = null } = eventConfig ?? {};
  const option = useMemo(
    () => competitivenessOption(model, { t, theme, timekeeping, genderMapping }),
    [model, t, theme, timekeeping, genderMapping],
  );
  const { finishersCount, winnerLabel, winnerTime } = model;

  return (
    <Card
      variant="outlined"
      sx={{
        flex: '1 1 420px',
        minWidth: 0,
        minHeight: 182,
        px: 1.5,
        py: 1,
        bgcolor: 'custom.modalBackground',
      }}
    >
      <Box sx={{ display: 'flex', justifyContent: 'space-between', alignItems: 'baseline', gap: 2 }}>
        <Typography component="h2" sx={{ fontWeight: 700 }}>
          {t('Competitiveness')}
        </Typography>
        <Typography variant="body2" color="textSecondary" noWrap>
          {cohortLabels(model, t, genderMapping).filterLabel}
        </Typography>
      </Box>
      <Typography variant="caption" component="div" color="textSecondary">
        {t('Finishers')}: {finishersCount.toLocaleString(pageLocale())}
      </Typography>
      <Box sx={{ position: 'relative' }}>
        <Chart label={t('Competitiveness')} option={option} height={104} />
        {!model.hasEnoughData && (
          <Typography
            variant="body2"
            sx={{ position: 'absolute', inset: '6px 0 22px', display: 'grid', placeItems: 'center' }}
          >
            {emptyText(model, t)}
          </Typography>
        )}
      </Box>
      {winnerLabel && winnerTime !== null && (
        <Typography variant="caption" component="div" noWrap>
          <Box component="span" aria-hidden sx={{ color: 'warning.main', mr: 0.75 }}>
            ●
          </Box>
          {winnerLabel} ({formatRaceTimeOrPlaceholder(timekeeping, winnerTime)})
        </Typography>
      )}
    </Card>
  );
}

function emptyText({ finishersCount, minimumSample: count }: CompetitivenessModel, t: TFunction): string {
  if (finishersCount === 0) return t('No finishers for the current filter');
  return finishersCount < count
    ? t('At least {{count}} finishers are needed to show competitiveness', { count })
    : t('At least {{count}} finishers with the same number of laps as the winner are needed', { count });
}
