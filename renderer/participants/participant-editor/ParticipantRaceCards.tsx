import { Box } from '@mui/material';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import { ParticipantLapsSection } from '../detail-sections/ParticipantLapsSection';
import { ParticipantPassingsSection } from '../detail-sections/ParticipantPassingsSection';
import { ParticipantRankingsCard } from '../detail-sections/ParticipantRankingsCard';
import { ParticipantSegmentsSection } from '../detail-sections/ParticipantSegmentsSection';
import { LazyTrackingPanel } from '../live-tracking/LazyTrackingPanel';
import type { ParticipantEditorData } from './useParticipantEditor';

export function ParticipantRaceCards({ editor }: { editor: ParticipantEditorData }) {
  const { event_token, record, race, isTimeTrial, raceDetail, form, changes } = editor;
  const { checkpoints } = useEventCheckpoints(event_token);
  if (!record || !race) return null;

  const status = changes.applied.status;
  const isLoading = editor.isLoadingRace && !raceDetail;
  const result = raceDetail?.result;
  const detail = {
    participant: record,
    race,
    participantResult: result,
    loading: isLoading,
    error: editor.raceDetailError,
  };
  const initialReadingControl = {
    checked: form.form.tt_initial_section_missing,
    disabled: form.isSaving,
    onChange: (isMissing: boolean) => form.change({ tt_initial_section_missing: isMissing }),
  };
  const isTracked = Boolean(race.process_passings) && editor.tracking.course.isTrackable;
  const rankings = (
    <ParticipantRankingsCard
      width={isTracked ? '28%' : '30%'}
      rankingRows={raceDetail?.rankings?.rows ?? []}
      rankingParticipant={raceDetail?.rankings?.participant ?? result}
      participantStatus={status}
      loading={isLoading}
    />
  );
  return (
    <>
      <Box sx={{ display: 'flex', gap: 2 }}>
        {isTimeTrial ? (
          <ParticipantLapsSection {...detail} />
        ) : (
          <ParticipantSegmentsSection
            {...detail}
            width={isTracked ? '66%' : '70%'}
            participantStatus={status}
          />
        )}
        {isTracked ? <LazyTrackingPanel width="34%" race={race} {...editor.tracking} /> : rankings}
      </Box>
      <Box sx={{ display: 'flex', gap: 2 }}>
        <ParticipantPassingsSection
          width={isTracked ? '72%' : '100%'}
          event_token={event_token}
          participant={record}
          participantPassingsDetails={editor.participantPassings}
          refetchParticipantPassingsDetails={editor.refetchPassings}
          refetchRaceResults={editor.refreshParticipantDetails}
          race={race}
          checkpoints={checkpoints}
          isTT={isTimeTrial}
          initialReadingControl={isTimeTrial && race.initial_finish_crossing ? initialReadingControl : null}
        />
        {isTracked && rankings}
      </Box>
    </>
  );
}
