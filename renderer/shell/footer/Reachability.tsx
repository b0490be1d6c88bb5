import SignalWifiConnectedNoInternet4 from '@mui/icons-material/SignalWifiConnectedNoInternet4';
import Wifi from '@mui/icons-material/Wifi';
import WifiOff from '@mui/icons-material/WifiOff';
import { useTranslation } from 'react-i18next';
import { useConnectivity } from '../../data/useConnectivity';
import { FooterIcon } from './FooterIcon';

/** Shows whether there is an internet connection, only a local network, or neither. */
export function Reachability() {
  const { t } = useTranslation();
  const online = useConnectivity('online');
  const internetStatus = useConnectivity('internetStatus');
  const since = useConnectivity('since');
  if (online) {
    return (
      <FooterIcon text={t('We are online!')}>
        <Wifi fontSize="small" color="success" />
      </FooterIcon>
    );
  }
  const offline = since ? t('Offline since {{since}}', { since }) : t('Offline');
  if (internetStatus === 'local-only') {
    return (
      <FooterIcon text={`${t('Local network without internet')} · ${offline}`}>
        <SignalWifiConnectedNoInternet4 fontSize="small" color="warning" />
      </FooterIcon>
    );
  }
  return (
    <FooterIcon text={offline}>
      <WifiOff fontSize="small" color="error" />
    </FooterIcon>
  );
}
