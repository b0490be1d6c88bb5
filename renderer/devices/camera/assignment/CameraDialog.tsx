/*
 * Lets the operator choose the one checkpoint of a camera, both when adding it to an event and
 * when changing it later. The choice is held locally until it is submitted, then sent with the
 * camera's revision. The dialog closes after a success and stays open with the error after a
 * failure.
 */
import Alert from '@mui/material/Alert';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChoiceField } from '../../../ui/dialogs/ChoiceField';
import { FormDialog } from '../../../ui/dialogs/FormDialog';
import { LearnMore } from '../../../ui/dialogs/LearnMore';
import { showSuccessToast } from '../../../ui/toasts/toasts';
import { interfaceIcons } from '../../device-cards/interfaceIcons';
import { useCheckpointOptions } from '../../device-cards/useCheckpointOptions';
import { useCameraChange } from '../service/useCameraChange';
import { vistrelClient } from '../service/vistrelClient';
import { VistrelErrorNotice } from '../service/VistrelErrorNotice';
import type { VistrelCamera } from '../service/vistrelRecords';

interface CameraDialogProps {
  camera: VistrelCamera;
  eventToken: string;
  onClose: () => void;
}

export function CameraDialog({ camera, eventToken, onClose }: CameraDialogProps) {
  const { t } = useTranslation();
  const checkpoints = useCheckpointOptions(eventToken);
  // Kept from the first render, so that the title and the success message don't switch from adding
  // to editing if the camera receives its assignment while the dialog is open.
  const [isEditing] = useState(Boolean(camera.assignment));
  const [chosen, setChosen] = useState(camera.assignment?.checkpointToken ?? null);
  const [wasSubmitted, setWasSubmitted] = useState(false);
  const { change, isBusy, error } = useCameraChange();
  // The chosen token must still be among the options. The token of a checkpoint that isn't listed
  // counts as no choice and can't be saved.
  const checkpoint = checkpoints.find(({ value }) => value === chosen);
  // The error waits for the first attempt to save, so an untouched form isn't marked as wrong. It
  // disappears as soon as a listed checkpoint is chosen.
  const isMissing = wasSubmitted && !checkpoint;

  async function save() {
    setWasSubmitted(true);
    if (!checkpoint) return;
    // On failure the dialog keeps the choice, and `error` from the hook is shown below the field.
    if (!(await change(vistrelClient.assign(camera.id, eventToken, checkpoint.value, camera.revision ?? 0))))
      return;
    showSuccessToast(isEditing ? 'Camera checkpoint updated' : 'Camera added to event');
    onClose();
  }

  // While the change is pending, neither cancelling nor closing works. Saving also requires the
  // right to manage the camera and no active recording.
  return (
    <FormDialog
      open
      title={t(isEditing ? 'Configure {{device_name}} device' : 'Add {{device_name}} device', {
        device_name: camera.name,
      })}
      icon={interfaceIcons.camera}
      width={450}
      onClose={() => isBusy || onClose()}
      onSubmit={save}
      saving={isBusy}
      canCancel={!isBusy}
      canSubmit={Boolean(camera.canManage) && !camera.activeRecording}
    >
      <Stack spacing={2.5}>
        <Typography sx={{ color: 'text.secondary' }}>
          {t(
            'Assign this camera to one checkpoint to watch and review its footage in this event. Pair the phone and start recording in Cloud.',
          )}{' '}
          <LearnMore page="vistrel" />
        </Typography>
        <ChoiceField
          autoFocus
          label={`${t('Assign checkpoint')} *`}
          placeholder={t('Select...')}
          options={checkpoints}
          value={chosen}
          onChange={setChosen}
          disabled={isBusy}
          error={isMissing}
          helperText={isMissing && t('The device should have at least one assigned checkpoint')}
        />
        {checkpoints.length === 0 && (
          <Alert severity="info">{t('Create a checkpoint and sync the event to Cloud first.')}</Alert>
        )}
        <VistrelErrorNotice severity="error" error={error} />
      </Stack>
    </FormDialog>
  );
}
