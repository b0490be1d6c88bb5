/*
 * Shows an error bar for problems that readers have now, and lasting warnings for outages that
 * have ended. The current problems are computed from the device list on each render, while the
 * ended outages come from the readerOutages store. Both parts take their names from readerName
 * with the same checkpoints and addresses, so a reader is called the same in both.
 */
import { useTranslation } from 'react-i18next';
import { readerOutages } from '../../data/live/readerOutages';
import { readerAddresses } from '../../domain/stores/readerAddresses';
import { useStoreSnapshot } from '../../domain/stores/useStoreSnapshot';
import { LastingNotices } from '../../ui/LastingNotices';
import { NoticeBar } from '../../ui/NoticeBar';
import { useCheckpointOptions } from '../device-cards/useCheckpointOptions';
import { useDevices } from '../provider/DevicesProvider';
import { readerName, readerNotices } from './readerNotice';

export function ReaderNotices({ event_token }: { event_token: string }) {
  const { t } = useTranslation();
  const { devices } = useDevices();
  const checkpoints = useCheckpointOptions(event_token);
  const addresses = useStoreSnapshot(readerAddresses);
  const notices = readerNotices(devices, checkpoints, t, addresses);
  // An outage holds just the device token, so the name is looked up when the warning is drawn. If
  // the device is no longer in the list, the token itself is shown.
  const nameOf = (deviceToken: string) => {
    const device = devices.find(({ device_token }) => device_token === deviceToken);
    return device ? readerName(device, checkpoints, t, addresses) : deviceToken;
  };
  return (
    <>
      {notices.length > 0 && (
        <NoticeBar severity="error">
          {notices.map((notice) => (
            <div key={notice}>{notice}</div>
          ))}
        </NoticeBar>
      )}
      <LastingNotices
        store={readerOutages}
        event_token={event_token}
        severity="warning"
        textOf={({ device_token, time, until }) =>
          t(
            '{{name}} is reading again. Participants who passed it from {{time}} to {{until}} may be missing.',
            {
              name: nameOf(device_token),
              time,
              until,
            },
          )
        }
      />
    </>
  );
}
