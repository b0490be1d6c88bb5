/*
 * Shows one camera in the dock: a title with status and menu, then its recordings with a player or
 * a text that explains why there is no video. Loading and selection live in `useCameraPanel`; the
 * components here only display its result and call its functions. What must survive closing the
 * panel is in `session`, so the only local state is whether the dialog for ending a recording is
 * open.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import MenuItem from '@mui/material/MenuItem';
import Stack from '@mui/material/Stack';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatRecordingDuration, formatUtcDateTime } from '../../../domain/formats/footage';
import { useCheckpointOptions } from '../../device-cards/useCheckpointOptions';
import { CameraMenu } from '../CameraMenu';
import { checkpointNameOf } from '../inventory/cameraRows';
import { cameraStatus, getRecordingStatus } from '../inventory/recordingStatus';
import { RecordingStatusChip } from '../inventory/RecordingStatusChip';
import { FOOTAGE_STATUS_MESSAGES } from '../player/playerModel';
import { VistrelRecordingPlayer } from '../player/VistrelRecordingPlayer';
import { VistrelErrorNotice } from '../service/VistrelErrorNotice';
import type { VistrelCamera } from '../service/vistrelRecords';
import { isPlayable, missingVideoText } from './cameraPanelModel';
import { EndRecordingDialog } from './EndRecordingDialog';
import { useCameraPanel, type CameraPanelProps } from './useCameraPanel';

/**
 * Derived from the hook, so the props of `Recordings` follow what it returns.
 */
type Panel = ReturnType<typeof useCameraPanel>;

export function VistrelCameraPanel(props: CameraPanelProps) {
  const { t } = useTranslation();
  const { eventToken, cameraId, source } = props;
  const panel = useCameraPanel(props);
  // Both can be set: after an ordinary failed refresh the camera stays visible below the error
  // notice, and its chip shows the status as unavailable. After an error that means the camera is
  // gone, `camera` is null and only the notice remains.
  const { camera, error } = panel;
  const checkpoints = useCheckpointOptions(eventToken);
  // Kept apart from `active`, so the dialog does not vanish if a refresh finds that the recording
  // has ended. It then gets no `finish` and can only be closed.
  const [isEnding, setIsEnding] = useState(false);
  const active = camera?.activeRecording;
  // The camera may have been moved after the recording was made.
  const filmed = panel.selected ?? props.session.moment ?? camera?.assignment;
  // The title falls back to the camera's name, because `checkpointNameOf` returns an empty string
  // if it finds no name. The loading text needs both the camera and the error to be missing;
  // otherwise it would stay on screen after a failed first load.
  return (
    <Stack spacing={1}>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        <Typography noWrap variant="body2" sx={{ flex: 1, fontWeight: 700 }}>
          {checkpointNameOf(filmed, checkpoints) || camera?.name}
        </Typography>
        {camera && <RecordingStatusChip variant="outlined" status={cameraStatus(active, Boolean(error))} />}
        <CameraMenu
          label={t('Camera actions')}
          cameraId={cameraId}
          first={<MenuItem onClick={panel.load}>{t('Refresh')}</MenuItem>}
        >
          {active && camera.canManage && camera.captureEnabled && (
            <MenuItem onClick={() => setIsEnding(true)}>{t('End recording')}</MenuItem>
          )}
        </CameraMenu>
      </Stack>
      <VistrelErrorNotice error={error} />
      {!camera && !error && <Typography variant="body2">{t('Loading camera…')}</Typography>}
      {camera && <Recordings {...props} camera={camera} panel={panel} />}
      {isEnding && (
        <EndRecordingDialog
          finish={active ? () => source.finish(active.id, eventToken) : undefined}
          onClose={() => setIsEnding(false)}
        />
      )}
    </Stack>
  );
}

/**
 * Rendered only once the camera has loaded, so the code below can rely on `camera`.
 */
function Recordings({
  camera,
  panel,
  session,
  ...props
}: CameraPanelProps & { camera: VistrelCamera; panel: Panel }) {
  const { t } = useTranslation();
  // While a requested passing has no recording, `selected` is undefined even if the list has
  // items. The choice field then shows an empty value, and the alert warns about the gap instead
  // of another recording being played.
  const { recordings, selected, older, isMomentMissing } = panel;
  const active = camera.activeRecording;
  // One time for the whole render, so that the checks agree. With two readings, a recording could
  // expire between `isPlayable` and `missingVideoText`, and the text would give the wrong reason.
  const now = Date.now();
  // The player's key is the recording's id, so choosing another recording mounts a new player
  // instead of carrying over the state of the old one. Positions survive this because the
  // snapshots belong to the session.
  return (
    <>
      {recordings.length > 0 && (
        <TextField
          select
          size="small"
          label={t('recordingChoice')}
          value={selected?.id ?? ''}
          onChange={(event) => panel.select(event.target.value)}
          sx={{ '& .MuiSelect-select': { typography: 'body2', whiteSpace: 'normal' } }}
        >
          {recordings.map((recording) => (
            <MenuItem key={recording.id} value={recording.id}>
              {formatUtcDateTime(recording.startedAt)} UTC ·{' '}
              {formatRecordingDuration(recording.recordedSeconds)} ·{' '}
              {t(getRecordingStatus(recording, now).label)}
            </MenuItem>
          ))}
        </TextField>
      )}
      {selected && isPlayable(selected, now) ? (
        <VistrelRecordingPlayer
          key={selected.id}
          source={props.source}
          eventToken={props.eventToken}
          suspended={props.suspended}
          recording={selected}
          latest={selected.id === active?.id}
          snapshots={session.snapshots}
        />
      ) : (
        <Alert severity={isMomentMissing ? 'warning' : 'info'}>
          {t(isMomentMissing ? FOOTAGE_STATUS_MESSAGES.gap : missingVideoText(camera, selected, now))}
        </Alert>
      )}
      {active && (
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Safely recorded')}: {formatRecordingDuration(active.recordedSeconds)} · {t('Awaiting upload')}:{' '}
          {formatRecordingDuration(active.pendingSeconds)}
        </Typography>
      )}
      <VistrelErrorNotice error={older.error} />
      {older.exist && (
        <Button size="small" disabled={older.isLoading} onClick={() => void older.load()}>
          {t('Load older recordings')}
        </Button>
      )}
    </>
  );
}
