/*
 * Shows how the participant stands in its race: rankings first, then the live tracking panel if
 * the course can be tracked, then laps for a time trial or segments for other races. The data
 * comes from the editor, and a participant without a race gets a short notice instead.
 */
import RaceIcon from '@mui/icons-material/DirectionsRunRounded';
import { Box, Stack, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { ParticipantLapsSection } from '../detail-sections/ParticipantLapsSection';
import { ParticipantSegmentsSection } from '../detail-sections/ParticipantSegmentsSection';
import { LazyTrackingPanel } from '../live-tracking/LazyTrackingPanel';
import { ParticipantDrawerRankingsSection } from './ParticipantDrawerRankingsSection';
import type { ParticipantDrawerEditor } from './useParticipantDrawerEditor';

export function ParticipantDrawerRaceSection({ editor }: { editor: ParticipantDrawerEditor }) {
  const { race, raceDetail, isLoadingRace } = editor;
  if (!race) return <NoRace />;

  // Shared by the laps and the segments. `loading` is true only until the first detail arrives, so
  // a refresh keeps the old figures in view. The rankings get the plain `isLoadingRace` instead,
  // and their button shows a spinner during each refresh.
  const section = {
    outlined: true,
    width: '100%',
    race,
    participant: editor.participant,
    participantResult: raceDetail?.result,
    loading: isLoadingRace && !raceDetail,
    error: editor.raceDetailError,
  };
  return (
    <Stack spacing={1.5}>
      <ParticipantDrawerRankingsSection
        rows={raceDetail?.rankings?.rows ?? []}
        loading={isLoadingRace}
        onRefresh={() => void editor.refreshParticipantDetails()}
      />
      {!editor.isTimeTrial && race.process_passings && editor.tracking.course.isTrackable && (
        <LazyTrackingPanel compact race={race} {...editor.tracking} />
      )}
      {editor.isTimeTrial ? (
        <ParticipantLapsSection {...section} />
      ) : (
        <ParticipantSegmentsSection {...section} participantStatus={editor.changes.applied.status} />
      )}
    </Stack>
  );
}

/**
 * Kept as a component of its own so that `useTranslation` is not called after the early return's
 * condition.
 */
function NoRace() {
  const { t } = useTranslation();
  return (
    <Box sx={{ minHeight: 260, display: 'grid', placeContent: 'center', justifyItems: 'center', gap: 1 }}>
      <RaceIcon fontSize="large" sx={{ color: 'text.secondary' }} />
      <Typography sx={{ color: 'text.secondary' }}>{t('Participant has no race')}</Typography>
    </Box>
  );
}
