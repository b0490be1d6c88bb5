import Close from '@mui/icons-material/Close';
import Button from '@mui/material/Button';
import IconButton from '@mui/material/IconButton';
import i18next from 'i18next';
import { closeSnackbar, enqueueSnackbar } from 'notistack';
import { desktopBridge } from '../../data/desktopBridge';
import { showErrorToast, ToastWithLink } from '../../ui/toasts/toasts';
import { shortenLogPath } from './deviceSpyModel';

const logPathNotice = (title: string, filePath: string) => (
  <ToastWithLink primary={i18next.t(title)} secondary={shortenLogPath(filePath)} />
);

export function showRecordingStarted(filePath: string): void {
  enqueueSnackbar(logPathNotice('Device Spy recording started', filePath), { variant: 'success' });
}

export function showRecordingStopped(filePath: string): void {
  const reveal = () => void desktopBridge?.revealDeviceSpyLog({ filePath }).catch(showErrorToast);
  enqueueSnackbar(logPathNotice('Device Spy recording stopped', filePath), {
    variant: 'info',
    persist: true,
    action: (key) => (
      <>
        <Button size="small" color="inherit" onClick={reveal}>
          {i18next.t('OPEN IN FINDER')}
        </Button>
        <IconButton
          size="small"
          color="inherit"
          aria-label={i18next.t('close')}
          onClick={() => closeSnackbar(key)}
        >
          <Close fontSize="small" />
        </IconButton>
      </>
    ),
  });
}
