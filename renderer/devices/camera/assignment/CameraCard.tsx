/*
 * Shows one assigned camera as a device card with its recording status, checkpoint, footage
 * figures and actions. The card itself holds no state. `CameraActions` keeps track of the open
 * dialog, sends the removal to the service and hands "Watch" to the shared race videos state,
 * which opens the dock. Changing the checkpoint is left to `CameraDialog`.
 */
import PlayArrow from '@mui/icons-material/PlayArrow';
import Button from '@mui/material/Button';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatRecordingDuration } from '../../../domain/formats/footage';
import { pageLocale } from '../../../domain/formats/pageLocale';
import type { Choice } from '../../../ui/dialogs/ChoiceField';
import { ConfirmationDialog } from '../../../ui/dialogs/ConfirmationDialog';
import { showErrorToast, showSuccessToast } from '../../../ui/toasts/toasts';
import { DeviceCardLayout, DeviceCheckpointChips } from '../../device-cards/DeviceCardLayout';
import { interfaceIcons } from '../../device-cards/interfaceIcons';
import { CameraMenu } from '../CameraMenu';
import { checkpointNameOf } from '../inventory/cameraRows';
import { cameraStatus } from '../inventory/recordingStatus';
import { RecordingStatusChip } from '../inventory/RecordingStatusChip';
import { useRaceVideos } from '../RaceVideosProvider';
import { useCameraChange } from '../service/useCameraChange';
import { describeVistrelError } from '../service/vistrelErrors';
import type { VistrelCamera } from '../service/vistrelRecords';
import { CameraDialog } from './CameraDialog';

/**
 * Keyed by the tone from `cameraStatus`, so a new tone needs a color here too.
 */
const BORDER_COLORS = { neutral: 'primary.main', warning: 'warning.main', live: 'success.main' };
const caption = { variant: 'caption', sx: { color: 'text.secondary' } } as const;

interface CameraCardProps {
  camera: VistrelCamera;
  checkpoints: readonly Choice[];
  /**
   * True if the camera data may be outdated. It affects the status shown and locks changes.
   */
  stale: boolean;
}

export function CameraCard(props: CameraCardProps) {
  const { t } = useTranslation();
  const { camera, checkpoints, stale } = props;
  const status = cameraStatus(camera.activeRecording, stale);
  // A camera has at most one checkpoint, so a fixed value is enough for the chip. If no name is
  // found for the assignment, the chip says "Unknown" instead of staying empty.
  const place = {
    value: 'assigned',
    label: checkpointNameOf(camera.assignment, checkpoints) || t('Unknown'),
  };
  return (
    <DeviceCardLayout
      label={camera.name ?? ''}
      borderColor={BORDER_COLORS[status.tone]}
      identity={
        <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
          <interfaceIcons.camera sx={{ fontSize: 32, color: 'text.secondary' }} />
          <Stack spacing={0.75} sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
            <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1 }}>
              <Typography component="h2" sx={{ fontWeight: 700 }}>
                {camera.name}
              </Typography>
              <RecordingStatusChip status={status} />
            </Stack>
            <DeviceCheckpointChips checkpoints={camera.assignment ? [place] : []} />
          </Stack>
        </Stack>
      }
      metrics={<CameraMetrics camera={camera} />}
      actions={<CameraActions {...props} />}
    />
  );
}

/**
 * During a recording, the figures are the recorded and the pending duration. Otherwise they are
 * the number of available recordings and the date of the latest one. A count of 0 is shown as 0,
 * and the dash appears only if the count is missing.
 */
function CameraMetrics({ camera: { activeRecording: active, recordingSummary } }: { camera: VistrelCamera }) {
  const { t } = useTranslation();
  const latest = recordingSummary?.latestRecordingAt;
  const last = latest ? `${t('Last')}: ${new Date(latest).toLocaleString(pageLocale())}` : '—';
  return (
    <Stack>
      <Typography {...caption}>{t(active ? 'Safely recorded' : 'Available footage')}</Typography>
      <Typography variant="h6" component="p" sx={{ fontWeight: 700, lineHeight: 1.2 }}>
        {active ? formatRecordingDuration(active.recordedSeconds) : (recordingSummary?.availableCount ?? '—')}
      </Typography>
      <Typography {...caption}>
        {active ? `${t('Awaiting upload')}: ${formatRecordingDuration(active.pendingSeconds)}` : last}
      </Typography>
    </Stack>
  );
}

function CameraActions({ camera, stale }: CameraCardProps) {
  const { t } = useTranslation();
  const { eventToken, source, watch } = useRaceVideos();
  // One value for both dialogs, so they can't be open at the same time.
  const [dialog, setDialog] = useState<'checkpoint' | 'removal' | null>(null);
  // The error is wrapped because the toast should show the description for the operator, not the
  // raw service error.
  const { change, isBusy } = useCameraChange((error) =>
    showErrorToast(new Error(describeVistrelError(error))),
  );
  // Assignments can't be changed on the basis of outdated data or during a recording. Watching
  // stays possible in both cases.
  const isLocked = stale || Boolean(camera.activeRecording);
  // The confirmation calls this only while no change is pending, so it can't be dismissed halfway
  // through a removal.
  const close = () => setDialog(null);

  async function remove() {
    // Sends the revision that this card was rendered with, or 0 if the camera has none. If the
    // change doesn't succeed, the confirmation stays open for another attempt, and the error goes
    // to the callback above.
    if (!(await change(source.unassign(camera.id, eventToken, camera.revision ?? 0)))) return;
    showSuccessToast('Camera removed from event');
    close();
  }

  // The managing items are passed as an array with keys, because a Material UI menu doesn't accept
  // a fragment as its child. `CameraDialog` is mounted only while it is open, so its choice starts
  // again from the camera's current assignment each time.
  return (
    <>
      <Button variant="outlined" startIcon={<PlayArrow />} onClick={() => watch(camera.id)}>
        {t('Watch')}
      </Button>
      <CameraMenu label={t('More')} cameraId={camera.id}>
        {camera.canManage && [
          <MenuItem key="checkpoint" disabled={isLocked} onClick={() => setDialog('checkpoint')}>
            {t('Change checkpoint')}
          </MenuItem>,
          <MenuItem key="removal" disabled={isLocked} onClick={() => setDialog('removal')}>
            {t('Remove from event')}
          </MenuItem>,
        ]}
      </CameraMenu>
      {dialog === 'checkpoint' && <CameraDialog camera={camera} eventToken={eventToken} onClose={close} />}
      <ConfirmationDialog
        open={dialog === 'removal'}
        title={t('Remove camera from this event?')}
        description={t(
          'Saved recordings keep their event and checkpoint in Cloud until their retention expires.',
        )}
        acceptLabel="Remove from event"
        isLoading={isBusy}
        handleAccept={() => void remove()}
        handleClose={() => isBusy || close()}
      />
    </>
  );
}
