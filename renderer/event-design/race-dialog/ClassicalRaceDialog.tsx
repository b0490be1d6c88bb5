/*
 * Form for creating or editing a classical race, with a second dialog in which proposed segments
 * can be reviewed before they are created. It holds no state itself: useClassicalRaceDialog
 * supplies the draft and the actions, and the fields hand their changes back to it. The checkpoint
 * grid shows draft.entries with names taken from props.checkpoints. If a new race has segment
 * generation switched on, the submit button announces the review, and the review dialog passes its
 * segments to createReviewed or goes back through closeReview.
 */
import DirectionsRun from '@mui/icons-material/DirectionsRun';
import FormControlLabel from '@mui/material/FormControlLabel';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { SegmentsReviewDialog } from '../segments-review/SegmentsReviewDialog';
import { CheckpointPicker } from './CheckpointPicker';
import { RaceCheckpointsGrid } from './RaceCheckpointsGrid';
import { NameAndSport, RaceDialogFrame } from './RaceDialogFrame';
import { namedEntries } from './raceModel';
import { StartPolicies } from './StartPolicies';
import { useClassicalRaceDialog } from './useClassicalRaceDialog';
import type { RaceDialogProps } from './useRaceDialog';

/**
 * The role values must stay those of CheckpointRole in the classical race model, because refusals
 * and lap numbers are worked out from them. "as const" keeps them as literal types instead of
 * plain strings.
 */
const ROLES = [
  { role: 'START', label: 'Start' },
  { role: 'INTERMEDIATE', label: 'Intermediate' },
  { role: 'FINISH', label: 'Finish' },
] as const;

export function ClassicalRaceDialog(props: RaceDialogProps) {
  const { t } = useTranslation();
  const dialog = useClassicalRaceDialog(props);
  // Segment generation matters here only while isNew is true. For a stored race the switch is not
  // rendered and the button stays SAVE, even if generatesSegments is set.
  const { draft, change, isNew } = dialog;

  // The review dialog is a sibling of the frame, not a child, so dialog.review.open alone controls
  // whether it is open, independently of props.open.
  return (
    <>
      <RaceDialogFrame
        open={props.open}
        dialog={dialog}
        icon={DirectionsRun}
        width={650}
        newTitle={t('Add new CLASSICAL race')}
        introduction={t(
          'CLASSICAL race: A traditional race format with an optional START and a required FINISH checkpoint.',
        )}
        helpPage="create-races"
        submitLabel={isNew && dialog.generatesSegments ? 'REVIEW SEGMENTS' : 'SAVE'}
      >
        <Stack spacing={2}>
          <Stack direction="row" spacing={2}>
            <NameAndSport dialog={dialog} sportLabel={t('Sport')} />
          </Stack>
          <StartPolicies draft={draft} change={change} />
          <CheckpointPicker
            label={t('Add checkpoints to the race')}
            roles={ROLES}
            checkpoints={props.checkpoints}
            picked={dialog.picked}
            pick={dialog.pick}
            add={dialog.addPicked}
          />
          <RaceCheckpointsGrid
            checkpoints={namedEntries(draft.entries, props.checkpoints)}
            handleRemoveCheckpoint={dialog.removeEntry}
          />
          {isNew && (
            <Tooltip
              describeChild
              title={t(
                'Creates editable segment drafts from the configured checkpoints before saving the race.',
              )}
            >
              <FormControlLabel
                control={<Switch size="small" checked={dialog.generatesSegments} />}
                onChange={(_event, checked) => dialog.setGeneratesSegments(checked)}
                label={
                  <Typography variant="body2">
                    {t('Auto-generate all possible segments for this race')}
                  </Typography>
                }
              />
            </Tooltip>
          )}
        </Stack>
      </RaceDialogFrame>
      <SegmentsReviewDialog
        open={dialog.review.open}
        proposed={dialog.review.segments}
        checkpoints={props.checkpoints}
        saving={dialog.saving}
        onCreate={(segments) => void dialog.createReviewed(segments)}
        onBack={dialog.closeReview}
      />
    </>
  );
}
