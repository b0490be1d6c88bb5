import { useSubscription } from '@apollo/client/react';
import i18next from 'i18next';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatWallClock, wallClockMillis } from '../../domain/formats/wallClock';
import { nameWithAddress, nameWithPlaces } from '../../domain/rules/deviceRecord';
import { readerAddresses } from '../../domain/stores/readerAddresses';
import { showMessage, withdrawMessage } from '../../ui/toasts/messageQueue';
import { errorText, showInfoToast, showLastingNotice } from '../../ui/toasts/toasts';
import {
  LocalDeviceUpdatedDocument,
  SystemNotificationDocument,
  type LocalDeviceUpdatedSubscription,
} from '../generated/graphql';
import { LOCAL_MESSAGES } from './localMessages';
import { readerOutages } from './readerOutages';

export type LocalDeviceUpdate = NonNullable<LocalDeviceUpdatedSubscription['localDeviceUpdated']>;

const GOOD_STATES = ['CONNECTED', 'READING'];

const timeOfDay = (wallClock: string) => wallClock.slice(11, 19);

/**
 * Missed readings are fetched automatically, except for a period in which the reader was on standby or was used by
 * another event. Such a period is added to `readerOutages` instead.
 */
function reportReturn(name: string, missingSince: string, lastUpdate: LocalDeviceUpdate) {
  const wasOnStandby = lastUpdate.device_status === 'STAND_BY';
  const lostSince = lastUpdate.taken_since ?? (wasOnStandby ? missingSince : null);
  const until = wasOnStandby ? formatWallClock(wallClockMillis(Date.now())!) : missingSince;
  if (lostSince) {
    const gap = {
      event_token: String(lastUpdate.event_token),
      device_token: String(lastUpdate.device_token),
      time: timeOfDay(lostSince),
      until: timeOfDay(until),
    };
    readerOutages.setSnapshot([...readerOutages.getSnapshot(), gap]);
  }
  if (wasOnStandby) return;
  const reader = { name, time: timeOfDay(missingSince) };
  const text = i18next.t('{{name}} is back. Its readings since {{time}} are being fetched.', reader);
  showMessage(text, 'success', lastUpdate.device_token);
}

/** Notifies the operator when a reader changes its state or fails. Returns the latest message. */
export function useLocalReaders(): LocalDeviceUpdate | null {
  const { t } = useTranslation();
  const [latest, setLatest] = useState<LocalDeviceUpdate | null>(null);
  const known = useRef(new Map<string, LocalDeviceUpdate>());

  function reportChange(update: LocalDeviceUpdate, old: LocalDeviceUpdate | undefined) {
    const { device_token, device_name, device_status, error } = update;
    const ownName = nameWithAddress(
      device_name || String(device_token),
      readerAddresses.getSnapshot()[String(device_token)],
    );
    const name = nameWithPlaces(ownName, update.checkpoint_names);
    const missingSince = !update.missing_since && old?.missing_since;
    const isGood = GOOD_STATES.includes(device_status ?? '');
    const hasNewError = error !== old?.error;
    const hasNewStatus = !error && device_status !== old?.device_status;
    // An older message could contradict the reader's current state.
    if (hasNewError || hasNewStatus) withdrawMessage(device_token);
    if (error && hasNewError)
      showMessage(t('DEVICE_ERROR', { name, error: errorText(error) }), 'error', device_token);
    if (isGood && missingSince) reportReturn(name, missingSince, old);
    else if (hasNewStatus) {
      const text = t('DEVICE_STATUS_CHANGED', { name, device_status: t(device_status ?? '') });
      showMessage(text, isGood ? 'success' : 'info', device_token);
    }
  }

  useSubscription(LocalDeviceUpdatedDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => {
      const update = data.data?.localDeviceUpdated;
      if (!update) return;
      const token = String(update.device_token);
      reportChange(update, known.current.get(token));
      known.current.set(token, update);
      setLatest(update);
    },
  });

  useSubscription(SystemNotificationDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => {
      const { type, message } = data.data?.systemNotification ?? {};
      if (!message) return;
      if (message === 'NTPACTIVE') showInfoToast('Cannot sync clocks because NTP sync is active');
      else if (type === 'WARNING') showLastingNotice(errorText(message), { variant: 'warning' });
      else showMessage(errorText(message), 'info');
    },
  });
  return latest;
}
