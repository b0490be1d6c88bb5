/*
 * Shows the form for adding or editing a checkpoint. The values, messages and requests live in
 * useCheckpointDialog, and this component only maps them to inputs and passes edits back through
 * change. Two small helpers give the text fields the same value and error wiring. Whether a
 * checkpoint is passed in decides between the add and edit variants of the dialog.
 */
import MyLocationOutlined from '@mui/icons-material/MyLocationOutlined';
import NotificationsActiveOutlined from '@mui/icons-material/NotificationsActiveOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import Button from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import FormControlLabel from '@mui/material/FormControlLabel';
import InputAdornment from '@mui/material/InputAdornment';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import type { CheckpointProblems } from './checkpointModel';
import { useCheckpointDialog, type CheckpointDialogProps } from './useCheckpointDialog';

export function CheckpointDialog(props: CheckpointDialogProps) {
  const { t } = useTranslation();
  // Calls to change pass only the fields that were edited, for instance both coordinates when the
  // location is cleared.
  const { details, problems, saving, deleting, change, save, deleteCheckpoint, reset } =
    useCheckpointDialog(props);
  const { checkpointName, show_notifications, latitude, longitude } = details;
  // Null means a new checkpoint. This selects the title and also leaves out the delete handler, as
  // there is nothing stored to delete.
  const isNew = props.checkpointToEdit === null;
  // The title follows the name field, so typing 'Bridge' shows it after the translated 'Add '. The
  // trailing space is part of the translation key and must match it.
  const newTitle = checkpointName ? `${t('Add ')} ${checkpointName}` : t('Add new checkpoint');

  // One name indexes both the details and the problems, which works because the two share their
  // keys for the text fields. An empty message marks a valid field, and any other message is a
  // translation key.
  const field = (name: keyof CheckpointProblems) => ({
    fullWidth: true,
    value: details[name],
    error: problems[name] !== '',
    helperText: t(problems[name]),
  });
  // Adds the change handler and the pin to the common wiring. The text is kept exactly as typed,
  // because an unfinished entry such as '-' has to remain in the field until more digits follow.
  // The format is judged by checkpointProblems.
  const coordinate = (name: 'latitude' | 'longitude') => ({
    ...field(name),
    onChange: (event: { target: { value: string } }) => change({ [name]: event.target.value }),
    slotProps: { input: { startAdornment: pin } },
  });

  // The bounce time handler removes everything but digits, so '1m20' becomes '120' and a minus
  // sign cannot be entered. The button for clearing the location appears as soon as one coordinate
  // has text. A coordinate of '0' counts too, since the details hold strings and '0' is not empty.
  // In the name and bounce time fields the handler comes after the spread helper, which supplies
  // no onChange of its own.
  return (
    <FormDialog
      open={props.open}
      title={isNew ? newTitle : checkpointName}
      icon={PlaceOutlined}
      width={560}
      onClose={reset}
      onSubmit={save}
      saving={saving}
      onDelete={isNew ? undefined : () => void deleteCheckpoint()}
      deleting={deleting}
    >
      <Typography sx={{ color: 'text.secondary', mb: 3 }}>
        {t(
          'Checkpoints represent specific locations on the racecourse where participants` times are recorded.',
        )}{' '}
        <LearnMore page="checkpoints" />
      </Typography>
      <Stack spacing={2.5}>
        <Stack direction="row" spacing={2.5}>
          <TextField
            label={`${t('Name')} *`}
            autoFocus
            {...field('checkpointName')}
            onChange={(event) => change({ checkpointName: event.target.value })}
          />
          <TextField
            label={`${t('Bounce time')} *`}
            slotProps={{ htmlInput: { inputMode: 'numeric' } }}
            {...field('bounce_time')}
            onChange={(event) => change({ bounce_time: event.target.value.replace(/\D/g, '') })}
          />
        </Stack>
        <Stack direction="row" spacing={2.5}>
          <TextField label={t('Latitude')} {...coordinate('latitude')} />
          <TextField label={t('Longitude')} {...coordinate('longitude')} />
        </Stack>
        <Stack direction="row" spacing={2} sx={{ alignItems: 'center', justifyContent: 'space-between' }}>
          <Typography variant="caption" sx={{ color: 'text.secondary' }}>
            {t('This location belongs to the event checkpoint and can be reused by different races.')}
          </Typography>
          {(latitude || longitude) && (
            <Button
              size="small"
              sx={{ flexShrink: 0 }}
              onClick={() => change({ latitude: '', longitude: '' })}
            >
              {t('Clear map location')}
            </Button>
          )}
        </Stack>
        <Divider />
        <Stack direction="row" sx={{ alignItems: 'center' }}>
          <FormControlLabel
            control={
              <Switch
                checked={show_notifications}
                onChange={(_event, checked) => change({ show_notifications: checked })}
              />
            }
            label={t('Show passings notifications')}
          />
          <NotificationsActiveOutlined
            sx={{ color: show_notifications ? 'custom.accent' : 'text.disabled' }}
          />
        </Stack>
      </Stack>
    </FormDialog>
  );
}

/**
 * Declared below the component, which is fine because it is read only during rendering, after the
 * module has been evaluated. Both coordinate fields share this one element.
 */
const pin = (
  <InputAdornment position="start">
    <MyLocationOutlined fontSize="small" />
  </InputAdornment>
);
