import { useSubscription } from '@apollo/client/react';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import {
  LocalDeviceUpdatedDocument,
  SystemNotificationDocument,
  type LocalDeviceUpdatedSubscription,
} from '../generated/graphql';
import { LOCAL_MESSAGES } from './localMessages';

export type LocalDeviceUpdate = NonNullable<LocalDeviceUpdatedSubscription['localDeviceUpdated']>;

/** Tells the operator when a reader on this computer changes its state or fails; returns the latest message. */
export function useLocalReaders(): LocalDeviceUpdate | null {
  const { t } = useTranslation();
  const [latest, setLatest] = useState<LocalDeviceUpdate | null>(null);
  const statuses = useRef(new Map<string, string | null | undefined>());

  useSubscription(LocalDeviceUpdatedDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => {
      const update = data.data?.localDeviceUpdated;
      if (!update) return;
      const { device_token, device_status, error } = update;
      const token = String(device_token);
      if (!statuses.current.has(token) || statuses.current.get(token) !== device_status) {
        statuses.current.set(token, device_status);
        showSuccessToast(t('DEVICE_STATUS_CHANGED', { device_token, device_status }));
      }
      if (error) showErrorToast(t('DEVICE_ERROR', { device_token, error: t(error) }));
      setLatest(update);
    },
  });

  useSubscription(SystemNotificationDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => {
      const message = data.data?.systemNotification?.message;
      if (!message) return;
      showInfoToast(message === 'NTPACTIVE' ? 'Cannot sync clocks because NTP sync is active' : message);
    },
  });
  return latest;
}
