import Power from '@mui/icons-material/Power';
import PowerOff from '@mui/icons-material/PowerOff';
import { useTranslation } from 'react-i18next';
import { useCloudOnline } from '../../data/cloudOnline';
import { useNotification } from '../../data/live/notifications/NotificationProvider';
import { FooterIcon } from './FooterIcon';

/** Shows whether the page receives the cloud's notifications about the open event. */
export function NotificationsConnection() {
  const { t } = useTranslation();
  const { connected, error } = useNotification().wsConnectionStatus;
  const online = useCloudOnline();
  const text = connected
    ? t('Websocket connected')
    : t('Websocket disconnected {{error}}', { error: error?.message ?? '' }).trim();
  return (
    <FooterIcon text={text}>
      {connected && online ? (
        <Power fontSize="small" color="success" />
      ) : (
        <PowerOff fontSize="small" color="error" />
      )}
    </FooterIcon>
  );
}
