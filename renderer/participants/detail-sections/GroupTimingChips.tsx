import ClockIcon from '@mui/icons-material/ScheduleOutlined';
import { Box, Chip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { Group } from '../../domain/generated/records';
import {
  groupEntryKey,
  groupTimingOf,
  RANKING_EXCLUSION_LABELS,
  type GroupEntry,
} from '../form/groupEntries';

interface GroupTimingChipsProps {
  groups: readonly GroupEntry[];
  primary: GroupEntry | null;
  definitions: readonly Group[];
}

/** Shows the groups' time difference, and the rankings from which they exclude the participant. */
export function GroupTimingChips({ groups, primary, definitions }: GroupTimingChipsProps) {
  const { t } = useTranslation();
  const { seconds, exclusions } = groupTimingOf(groups, primary, definitions);
  if (seconds === 0 && exclusions.length === 0) return null;

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 0.75 }}>
      {seconds !== 0 && (
        <Chip
          size="small"
          variant="outlined"
          icon={<ClockIcon />}
          label={`${t('Time difference')}: ${seconds > 0 ? '+' : ''}${seconds} s · ${groupEntryKey(primary)}`}
        />
      )}
      {exclusions.length > 0 && (
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Excluded from rankings')}:
        </Typography>
      )}
      {exclusions.map((scope) => (
        <Chip key={scope} size="small" variant="outlined" label={t(RANKING_EXCLUSION_LABELS[scope])} />
      ))}
    </Box>
  );
}
