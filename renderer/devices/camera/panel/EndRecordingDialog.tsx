/*
 * Asks for confirmation before a recording is ended and runs the given request. The dialog closes
 * only if the change succeeds; otherwise it stays open and shows the error. While the request is
 * running, it can be neither cancelled nor closed.
 */
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { aboveFloatingDocks } from '../../../ui/dialogs/aboveFloatingDocks';
import { FormDialog } from '../../../ui/dialogs/FormDialog';
import { useCameraChange } from '../service/useCameraChange';
import { VistrelErrorNotice } from '../service/VistrelErrorNotice';

/**
 * If the recording ends while the dialog is open, the caller drops `finish`, which disables the
 * submit button instead of sending a request for a recording that is over.
 */
interface EndRecordingDialogProps {
  /** Undefined if the recording has already ended. */
  finish?: () => Promise<unknown>;
  onClose: () => void;
}

export function EndRecordingDialog({ finish, onClose }: EndRecordingDialogProps) {
  const { t } = useTranslation();
  const { change, isBusy, error } = useCameraChange();
  return (
    <FormDialog
      open
      title={t('End this recording?')}
      width={460}
      onClose={() => isBusy || onClose()}
      onSubmit={async () => finish && (await change(finish())) && onClose()}
      submitLabel="End recording"
      submitColor="error"
      savingLabel="Finishing…"
      saving={isBusy}
      canCancel={!isBusy}
      canSubmit={finish !== undefined}
      sx={aboveFloatingDocks}
    >
      <VistrelErrorNotice severity="error" error={error} sx={{ mb: 2 }} />
      <Typography sx={{ color: 'text.secondary' }}>
        {t('The phone will stop sending video and Cloud will finish saving the recording.')}
      </Typography>
    </FormDialog>
  );
}
