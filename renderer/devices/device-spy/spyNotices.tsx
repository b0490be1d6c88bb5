/*
 * Tells the user that a device spy recording has started or stopped, with the shortened log path
 * under the title. The stop notice also has a button that reveals the file and another that closes
 * the notice.
 */
import Button from '@mui/material/Button';
import i18next from 'i18next';
import { desktopBridge } from '../../data/desktopBridge';
import { showMessage } from '../../ui/toasts/messageQueue';
import { CloseToast, showErrorToast, showLastingNotice, ToastWithLink } from '../../ui/toasts/toasts';
import { shortenLogPath } from './deviceSpyModel';

const logPathNotice = (title: string, filePath: string) => (
  <ToastWithLink primary={i18next.t(title)} secondary={shortenLogPath(filePath)} />
);

export function showRecordingStarted(filePath: string): void {
  showMessage(logPathNotice('Device Spy recording started', filePath), 'success');
}

export function showRecordingStopped(filePath: string): void {
  // The full path goes to the bridge; the shortened one is only for display. Without a bridge the
  // click does nothing.
  const reveal = () => void desktopBridge?.revealDeviceSpyLog({ filePath }).catch(showErrorToast);
  showLastingNotice(logPathNotice('Device Spy recording stopped', filePath), {
    variant: 'info',
    action: (key) => (
      <>
        <Button size="small" color="inherit" onClick={reveal}>
          {i18next.t('OPEN IN FINDER')}
        </Button>
        <CloseToast toast={key} />
      </>
    ),
  });
}
