/*
 * Loads the cloud devices of a company and keeps the last known list available while a newer one
 * is fetched. A reload can come from the caller, from the list being opened or from a change in
 * the `devices` table, and each of them also runs `onReload`. Loading and failure are reported
 * only while there is no list to show.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import { useEffect, useEffectEvent, useRef } from 'react';
import { GetCompanyCloudDevicesListDocument } from '../../data/generated/graphql';
import { realmChangeStore } from '../../data/live/realmStore';

/** Reloads the devices whenever the list is opened or a device changes. */
export function useCompanyCloudDevices(company_api_token: string, isShown: boolean, onReload?: () => void) {
  // Cached devices are shown at once while a request refreshes them. Without a company token there
  // is no query, and `reload` does nothing either.
  const { data, previousData, loading, error, refetch } = useQuery(
    GetCompanyCloudDevicesListDocument,
    company_api_token ? { variables: { company_api_token }, fetchPolicy: 'cache-and-network' } : skipToken,
  );
  const reload = () => {
    if (!company_api_token) return;
    // The caller shows the failure, based on `hasFailed`.
    refetch().catch(() => {});
    // Runs right after the request is started, without waiting for its result.
    onReload?.();
  };
  // Lets the effects below call the latest `reload` without depending on it, so the subscription
  // is not renewed on each render.
  const reloadAutomatically = useEffectEvent(reload);

  // Starts with the current value, so a list that is open from the beginning relies on the query's
  // own first request and does not send another.
  const wasShown = useRef(isShown);
  useEffect(() => {
    if (isShown && !wasShown.current) reloadAutomatically();
    wasShown.current = isShown;
  }, [isShown]);

  useEffect(
    () =>
      realmChangeStore.subscribe(() => {
        const { collection, changes } = realmChangeStore.getSnapshot();
        if (collection === 'Events' && changes?.some(({ table }) => table === 'devices'))
          reloadAutomatically();
      }),
    [],
  );

  // `previousData` bridges the time in which `data` is undefined, for example after the variables
  // have changed.
  const cloudDevices = (data ?? previousData)?.getCompanyCloudDevicesList;
  return {
    cloudDevices: cloudDevices ?? [],
    isLoading: !cloudDevices && loading,
    hasFailed: !cloudDevices && Boolean(error),
    reload,
  };
}
