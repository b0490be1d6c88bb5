import RaceIcon from '@mui/icons-material/DirectionsRunRounded';
import { Box, Stack, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { ParticipantDrawerRankingsSection } from './ParticipantDrawerRankingsSection';
import type { useParticipantReads } from './useParticipantReads';

/** How the participant stands in the race. */
export function ParticipantDrawerRaceSection({ editor }: { editor: ReturnType<typeof useParticipantReads> }) {
  if (!editor.race) return <NoRace />;
  return (
    <Stack spacing={1.5}>
      <ParticipantDrawerRankingsSection
        rows={editor.raceDetail?.rankings?.rows ?? []}
        loading={editor.loadingRace}
        onRefresh={() => void editor.refreshParticipantDetails()}
      />
    </Stack>
  );
}

function NoRace() {
  const { t } = useTranslation();
  return (
    <Box sx={{ minHeight: 260, display: 'grid', placeContent: 'center', justifyItems: 'center', gap: 1 }}>
      <RaceIcon fontSize="large" sx={{ color: 'text.secondary' }} />
      <Typography sx={{ color: 'text.secondary' }}>{t('Participant has no race')}</Typography>
    </Box>
  );
}
