import Alert from '@mui/material/Alert';
import { useTranslation } from 'react-i18next';
import { layout } from '../../ui/theme/layout';
import { useCheckpointOptions } from '../device-cards/useCheckpointOptions';
import { useDevices } from '../provider/DevicesProvider';
import { readerNotice } from './readerNotice';

/** What is wrong with the event's readers, for as long as it is: toasts fade, and a lost line must not be overlooked. */
export function ReaderNotices({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { devices } = useDevices();
  const checkpoints = useCheckpointOptions(event_token);
  const notices = devices.flatMap((device) => readerNotice(device, checkpoints, t) ?? []);
  if (notices.length === 0) return null;
  return (
    <Alert
      severity="error"
      variant="filled"
      sx={{ ml: `${layout.railWidth}px`, py: 0, borderRadius: 0, flexShrink: 0, maxHeight: '20vh' }}
    >
      {notices.map((notice) => (
        <div key={notice}>{notice}</div>
      ))}
    </Alert>
  );
}
