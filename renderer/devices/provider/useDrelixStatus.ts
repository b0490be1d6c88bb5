import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useEffect, useEffectEvent, type Dispatch } from 'react';
import { GetDrelixStatusDocument, SaveCloudDeviceDocument } from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationAnswers';
import { isDesktopApp } from '../../data/runMode';
import type { DrelixStatus } from '../../domain/generated/records';
import { isDrelixCloudBox } from '../../domain/rules/deviceRecord';
import { drelixUpdate, type DevicesAction, type EventDevice } from './devicesState';

const POLL_MS = 10_000;

/** Asks the cloud how the event's boxes are, and saves what has changed. */
export function useDrelixStatus(
  event_token: string,
  devices: readonly EventDevice[],
  dispatch: Dispatch<DevicesAction>,
): void {
  const client = useApolloClient();
  const boxes = devices.filter((device) => isDrelixCloudBox(device) && !device.isOptimistic);
  const serialNumbers = boxes.flatMap((box) => box.device_serial_number ?? []);
  const { data, loading } = useQuery(
    GetDrelixStatusDocument,
    isDesktopApp && serialNumbers.length > 0
      ? { variables: { serialNumbers }, fetchPolicy: 'no-cache', pollInterval: POLL_MS }
      : skipToken,
  );

  const saveChanges = useEffectEvent(async (statuses: readonly DrelixStatus[]) => {
    for (const status of statuses) {
      const box = boxes.find((device) => device.device_serial_number === status.serialNumber);
      const device = box && drelixUpdate(box, status);
      if (!device) continue;
      const { device_token } = box;
      const answer = await client
        .mutate({ mutation: SaveCloudDeviceDocument, variables: { event_token, device_token, device } })
        .catch(() => null);
      if (isMutationSuccess(answer?.data?.saveCloudDevice)) {
        dispatch({ type: 'UPSERT_DEVICE_INFO', device_token, telemetry: device });
      }
    }
  });

  const statuses = loading ? null : data?.getDrelixStatus;
  useEffect(() => {
    if (statuses) void saveChanges(statuses);
  }, [statuses]);
}
