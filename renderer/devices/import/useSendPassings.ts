/*
 * Registers the imported files as a device and uploads the passings under that device's token.
 * `send` shows progress around `store`, which waits for each request before it starts the next, so
 * the first refusal ends the upload. After the last request, the counts for each status are shown
 * and the passings are refreshed.
 */
import { useApolloClient } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { usePassingsActions } from '../../data/event/PassingsProvider';
import {
  AddFileDeviceDocument,
  AddPassingsFromListV2Document,
  GetEventDevicesListDocument,
  GetImportedPassingsStatisticsDocument,
  type NewFileDeviceInput,
} from '../../data/generated/graphql';
import { succeeds } from '../../data/mutationResults';
import { showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { ImportedPassing } from './passingList';

/** Larger files are sent in several requests. A single request would block the window and delay live readings. */
const PASSINGS_PER_REQUEST = 5000;
/** The passings of larger imports are not shown one by one like live readings. */
const MAX_SHOWN_LIVE = 1000;

/**
 * The caller's fields are spread after these and would replace them.
 */
const FILE_DEVICE = {
  backup: false,
  show_notifications: false,
  show_crossagain_notifications: false,
  device_model: '',
  device_type: 'BACKUP_FILE',
  device_interface: 'FILE',
};

/**
 * The number has five digits, from 10000 to 99999.
 */
const newDeviceToken = () => `bkp${10_000 + Math.floor(Math.random() * 90_000)}`;

/** Imports the files as one new device. */
export function useSendPassings(event_token: string) {
  const { t } = useTranslation();
  const client = useApolloClient();
  const { refreshAllPassings } = usePassingsActions();
  const [progress, setProgress] = useState<{ processed: number; total: number } | null>(null);

  async function store(device: NewFileDeviceInput, all: readonly ImportedPassing[]): Promise<boolean> {
    const device_token = newDeviceToken();
    const attaching = client.mutate({
      mutation: AddFileDeviceDocument,
      variables: { event_token, device_token, device: { ...FILE_DEVICE, ...device } },
      refetchQueries: [GetEventDevicesListDocument],
    });
    if (!(await succeeds(attaching, 'addFileDevice'))) return false;
    showSuccessToast('Backup file/s added successfully');

    // For 12,000 passings, the requests start at 0, 5000 and 10,000, and the last one holds 2000.
    // An empty list sends no request.
    for (let processed = 0; processed < all.length; processed += PASSINGS_PER_REQUEST) {
      // Counts only the rows of accepted requests, so the same figures fit the message below. If
      // the third request fails, it reports 10,000.
      const figures = { processed, total: all.length };
      setProgress(figures);
      const passings = all
        .slice(processed, processed + PASSINGS_PER_REQUEST)
        .map((passing) => ({ ...passing, device_token }));
      // `quietly` depends on the whole import, so the last 500 of 10,500 passings are quiet too.
      const adding = client.mutate({
        mutation: AddPassingsFromListV2Document,
        variables: { event_token, passings, quietly: all.length > MAX_SHOWN_LIVE },
        fetchPolicy: 'no-cache',
      });
      if (!(await succeeds(adding, 'addPassingsFromListV2'))) {
        showInfoToast(
          'The import stopped after {{processed}} of {{total}} rows, which are saved. Import again to complete it.',
          figures,
        );
        return false;
      }
    }
    showSuccessToast('Import process started');
    await showStatuses(device_token);
    // The passings are saved by now, so a failed refresh does not change the result.
    refreshAllPassings().catch(() => {});
    return true;
  }

  /** The counts include readings that had already been stored before the import. */
  async function showStatuses(device_token: string): Promise<void> {
    const query = GetImportedPassingsStatisticsDocument;
    const asking = client.query({ query, variables: { event_token, device_token }, fetchPolicy: 'no-cache' });
    // A failed query leads to an empty list and no toast, and the import still counts as
    // successful.
    const { data } = await asking.catch(() => ({ data: undefined }));
    const statuses = (data?.getImportedPassingsStatistics ?? []).toSorted(
      (a, b) => (b.count ?? 0) - (a.count ?? 0),
    );
    if (statuses.length === 0) return;
    const figures = statuses.map(({ value, count }) => `${t(value ?? '')} ${count}`);
    showInfoToast('Status of the imported readings: {{statuses}}', { statuses: figures.join(', ') });
  }

  /** Returns false if the import was refused or interrupted. The operator has already been notified. */
  function send(device: NewFileDeviceInput, passings: readonly ImportedPassing[]): Promise<boolean> {
    setProgress({ processed: 0, total: passings.length });
    // Also clears the progress if `store` throws, since otherwise `isImporting` would stay true.
    return store(device, passings).finally(() => setProgress(null));
  }

  return { send, progress };
}
