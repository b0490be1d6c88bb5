/*
 * Narrows the device list to saved cloud boxes with a serial number, polls for those numbers, and
 * hands each new response to an effect. The effect compares the response with each box, saves a
 * changed box by a mutation, and dispatches the change once the save has succeeded. A ref keeps
 * the count of missed responses from one response to the next.
 */
import { skipToken, useApolloClient, useQuery } from '@apollo/client/react';
import { useEffect, useEffectEvent, useRef, type Dispatch } from 'react';
import { GetDrelixStatusDocument, SaveCloudDeviceDocument } from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationResults';
import { isDesktopApp } from '../../data/runMode';
import type { DrelixStatus } from '../../domain/generated/records';
import { isDrelixCloudBox } from '../../domain/rules/deviceRecord';
import { drelixUpdate, type DevicesAction, type EventDevice } from './devicesState';

const POLL_MS = 10_000;
/** A cloud device that is missing in this many consecutive responses is shown as unavailable. */
const MAX_MISSED_RESPONSES = 3;
/**
 * One shared array keeps its identity, so renders without data do not rerun the effect and count
 * further misses.
 */
const NO_STATUSES: readonly DrelixStatus[] = [];

/** Polls the cloud for the status of the event's cloud devices, and saves the changes. */
export function useDrelixStatus(
  event_token: string,
  devices: readonly EventDevice[],
  dispatch: Dispatch<DevicesAction>,
): void {
  const client = useApolloClient();
  const boxes = devices.filter(
    (device) => isDrelixCloudBox(device) && !device.isOptimistic && device.device_serial_number,
  );
  const serialNumbers = boxes.map((box) => box.device_serial_number!);
  const misses = useRef(new Map<string, number>());
  const { data, loading } = useQuery(
    GetDrelixStatusDocument,
    isDesktopApp && serialNumbers.length > 0
      ? { variables: { serialNumbers }, fetchPolicy: 'no-cache', pollInterval: POLL_MS }
      : skipToken,
  );

  // As an effect event, this reads the latest boxes, yet a change of the device list does not
  // rerun the effect.
  const saveChanges = useEffectEvent(async (statuses: readonly DrelixStatus[]) => {
    for (const box of boxes) {
      const { device_token } = box;
      const status = statuses.find(({ serialNumber }) => serialNumber === box.device_serial_number);
      // Misses 1 and 2 leave the box as it is, and the third passes null to drelixUpdate. A found
      // status resets the count to 0.
      const missed = status ? 0 : (misses.current.get(device_token) ?? 0) + 1;
      misses.current.set(device_token, missed);
      const device = status || missed >= MAX_MISSED_RESPONSES ? drelixUpdate(box, status ?? null) : null;
      if (!device) continue;
      const answer = await client
        .mutate({ mutation: SaveCloudDeviceDocument, variables: { event_token, device_token, device } })
        .catch(() => null);
      if (isMutationSuccess(answer?.data?.saveCloudDevice)) {
        dispatch({ type: 'UPSERT_DEVICE_INFO', device_token, telemetry: device });
      }
    }
  });

  // Null while loading, so waiting for an answer does not count as a miss.
  const statuses = loading ? null : (data?.getDrelixStatus ?? NO_STATUSES);
  useEffect(() => {
    if (statuses) void saveChanges(statuses);
  }, [statuses]);
}
