import DirectionsRun from '@mui/icons-material/DirectionsRun';
import InfoOutlined from '@mui/icons-material/InfoOutlined';
import FormControlLabel from '@mui/material/FormControlLabel';
import InputAdornment from '@mui/material/InputAdornment';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { getRaceTypeOptions } from '../../domain/rules/sportOptions';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { SegmentsReviewDialog } from '../segments-review/SegmentsReviewDialog';
import { CheckpointPicker } from './CheckpointPicker';
import { namedEntries } from './classicalRaceModel';
import { RaceCheckpointsGrid } from './RaceCheckpointsGrid';
import { StartPolicies } from './StartPolicies';
import { useClassicalRaceDialog, type RaceDialogProps } from './useClassicalRaceDialog';

/** Creates, changes and deletes a race from a start to a finish. */
export function ClassicalRaceDialog(props: RaceDialogProps) {
  const { t } = useTranslation();
  const dialog = useClassicalRaceDialog(props);
  const { draft, problems, change } = dialog;
  const isNew = props.raceToEdit === null;
  const isNameLocked = !isNew && dialog.isPublished;
  const newTitle = draft.name ? `${t('Add ')} ${draft.name}` : t('Add new CLASSICAL race');

  return (
    <>
      <FormDialog
        open={props.open}
        title={isNew ? newTitle : draft.name}
        icon={DirectionsRun}
        width={650}
        onClose={dialog.reset}
        onSubmit={dialog.save}
        submitLabel={isNew && dialog.generatesSegments ? 'REVIEW SEGMENTS' : 'SAVE'}
        saving={dialog.saving}
        onDelete={isNew ? undefined : () => void dialog.removeRace()}
        deleting={dialog.deleting}
        footer={
          <Tooltip describeChild title={t('Comma-separated aliases used to match races during imports')}>
            <TextField
              size="small"
              label={t('Race aliases')}
              sx={{ width: 280 }}
              value={draft.aliases}
              onChange={(event) => change({ aliases: event.target.value })}
            />
          </Tooltip>
        }
      >
        <Typography sx={{ color: 'text.secondary', mb: 2.5 }}>
          {t(
            'CLASSICAL race: A traditional race format with an optional START and a required FINISH checkpoint.',
          )}{' '}
          <LearnMore page="create-races" />
        </Typography>
        <Stack spacing={2}>
          <Stack direction="row" spacing={2}>
            <TextField
              fullWidth
              label={`${t('Race name')} *`}
              autoFocus={!isNameLocked}
              disabled={isNameLocked}
              value={draft.name}
              error={problems.name !== ''}
              helperText={problems.name && t(problems.name)}
              onChange={(event) => change({ name: event.target.value })}
              slotProps={{ input: { endAdornment: isNameLocked && <LockedName /> } }}
            />
            <ChoiceField
              label={`${t('Sport')} *`}
              options={getRaceTypeOptions(t)}
              value={draft.type}
              error={problems.type !== ''}
              helperText={problems.type && t(problems.type)}
              onChange={(type) => change({ type })}
            />
          </Stack>
          <StartPolicies draft={draft} change={change} />
          <CheckpointPicker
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
      </FormDialog>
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

function LockedName() {
  const { t } = useTranslation();
  return (
    <InputAdornment position="end">
      <HintIcon
        icon={InfoOutlined}
        text={t('Race name cannot be modified because the event is already published')}
      />
    </InputAdornment>
  );
}
