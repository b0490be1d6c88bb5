/*
 * Shows the segments of a participant in a card, with a chip beside the title if one segment
 * determines the ranking of the participant's group. `segmentsOfResult` supplies both the segments
 * and the text of the chip from the same result, and the grid below sorts and formats them. An
 * error replaces the grid with a message.
 */
import FlagIcon from '@mui/icons-material/FlagOutlined';
import { Chip, Tooltip, Typography } from '@mui/material';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Participant } from '../../domain/generated/records';
import type { ParticipantResult } from './participantRaceDetail';
import { ParticipantSegmentsGrid } from './ParticipantSegmentsGrid';
import { SectionCard } from './SectionCard';
import { segmentsOfResult } from './segmentRows';

interface ParticipantSegmentsSectionProps {
  participant?: Participant | null;
  /**
   * Source of the segments and of the group ranking. Without it the grid is empty and there is no
   * chip.
   */
  participantResult?: ParticipantResult | null;
  /**
   * Used before the status in the result, which in turn is used before that of the participant. An
   * empty string falls through to the next one.
   */
  participantStatus?: string | null;
  loading?: boolean;
  /**
   * Any truthy value hides the grid, even if segments are present. The error itself is not shown.
   */
  error?: unknown;
  width?: number | string;
  outlined?: boolean;
}

export function ParticipantSegmentsSection(props: ParticipantSegmentsSectionProps) {
  const { participant, participantResult: result, participantStatus, loading, error } = props;
  const { width = '70%', outlined } = props;
  const { t } = useTranslation();
  const { eventConfig } = useAppConfiguration();
  // `segmentsOfResult` can build a new array on each call. Memoizing it keeps the reference
  // stable, which the row memo in `ParticipantSegmentsGrid` relies on.
  const { segments, groupRanking } = useMemo(() => segmentsOfResult(result, t), [result, t]);

  return (
    <SectionCard
      title={t('Segments')}
      width={width}
      outlined={outlined}
      titleContent={
        groupRanking && (
          <Tooltip title={groupRanking.note}>
            <Chip
              size="small"
              variant="outlined"
              icon={<FlagIcon color="inherit" />}
              label={groupRanking.label}
              sx={{ maxWidth: 260, color: 'custom.accent', borderColor: 'custom.accent' }}
            />
          </Tooltip>
        )
      }
    >
      {error ? (
        <Typography sx={{ color: 'error.light' }}>{t('Unable to load segments data')}</Typography>
      ) : (
        <ParticipantSegmentsGrid
          segments={segments}
          participantStatus={participantStatus || result?.participant_status || participant?.status}
          timekeeping={eventConfig?.timekeeping}
          loading={loading}
        />
      )}
    </SectionCard>
  );
}
