import { Chip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import type { Participant, Race } from '../../domain/generated/records';
import { ParticipantLapsGrid } from './ParticipantLapsGrid';
import type { ParticipantResult } from './participantRaceDetail';
import { SectionCard } from './SectionCard';

interface ParticipantLapsSectionProps {
  participant?: Participant | null;
  race?: Race | null;
  participantResult?: ParticipantResult | null;
  loading?: boolean;
  error?: unknown;
  width?: number | string;
  outlined?: boolean;
}

export function ParticipantLapsSection(props: ParticipantLapsSectionProps) {
  const { participant, race, participantResult: result, loading, error, width = '70%', outlined } = props;
  const { t } = useTranslation();
  const timekeeping = useAppConfiguration().eventConfig?.timekeeping;
  const initialSection = result?.initial_section;

  return (
    <SectionCard
      title={t('Laps')}
      width={width}
      outlined={outlined}
      titleContent={
        initialSection && (
          <Chip
            size="small"
            variant="outlined"
            label={`${t('Initial section')}: ${formatRaceTime(timekeeping, initialSection.time_millis)} · ${t('Recorded without adding a lap')}`}
          />
        )
      }
    >
      {error ? (
        <Typography sx={{ color: 'error.light' }}>{t('Unable to load laps data')}</Typography>
      ) : (
        <ParticipantLapsGrid
          laps={result?.laps}
          participantStatus={result?.participant_status || participant?.status}
          fastestLapNo={result?.fastest_lap_no}
          timekeeping={timekeeping}
          targetLaps={result?.target_laps ?? race?.target_laps}
          loading={loading}
        />
      )}
    </SectionCard>
  );
}
