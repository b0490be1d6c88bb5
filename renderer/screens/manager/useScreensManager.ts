import { skipToken, useMutation, useQuery } from '@apollo/client/react';
import { useEffect, useState } from 'react';
import type { ScreensServerInfo } from '../../../main/bridge/records';
import { desktopBridge } from '../../data/desktopBridge';
import {
  DeleteEventScreenDocument,
  GetEventScreensDocument,
  NewEventScreenDocument,
} from '../../data/generated/graphql';
import { succeeds } from '../../data/mutationResults';
import type { EventScreen, EventScreenInput } from '../../domain/generated/records';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import { showErrorToast } from '../../ui/toasts/toasts';
import { newestScreensFirst } from '../screenNames';
import { toEventScreenInput } from './screenFormModel';

/** A screen can become too large for the cloud while the list is open. */
const POLL_MS = 10_000;

/** The functions that change screens resolve once the list is refetched. */
export function useScreensManager(event_token: string, open: boolean) {
  const { races } = useEventRaces(event_token);
  const { checkpoints } = useEventCheckpoints(event_token);
  const { data, error, refetch } = useQuery(
    GetEventScreensDocument,
    open && event_token
      ? { variables: { event_token }, fetchPolicy: 'cache-and-network', pollInterval: POLL_MS }
      : skipToken,
  );
  const [sendScreen] = useMutation(NewEventScreenDocument);
  const [sendDelete] = useMutation(DeleteEventScreenDocument);
  const [switching, setSwitching] = useState<string | null>(null);

  // Never rejects, because the change itself has succeeded.
  const reload = () => refetch().then(Boolean, () => false);

  async function save(screen: EventScreenInput, failure: string): Promise<boolean> {
    try {
      await sendScreen({ variables: { event_token, screen } });
    } catch (refusal) {
      showErrorToast(refusal, failure);
      return false;
    }
    await reload();
    return true;
  }

  async function switchCloud(screen: EventScreen): Promise<void> {
    if (switching !== null) return;
    setSwitching(screen.screen_token ?? '');
    const switched = toEventScreenInput(screen, { cloud_enabled: !screen.cloud_enabled });
    await save(switched, 'Failed to update screen cloud status');
    setSwitching(null);
  }

  async function remove(screen_token: string): Promise<void> {
    if (await succeeds(sendDelete({ variables: { event_token, screen_token } }), 'deleteEventScreen'))
      await reload();
  }

  return {
    event: { races, checkpoints },
    screens: newestScreensFirst(data?.getEventScreens),
    error,
    reload,
    create: (screen: EventScreenInput) => save(screen, 'Failed to create screen or kiosk'),
    switching,
    switchCloud,
    remove,
  };
}

/**
 * Returns null in a web browser, and until the main process responds. Reloaded each time the manager opens, because the
 * laptop may have joined another network.
 */
export function useScreensServerInfo(open: boolean): ScreensServerInfo | null {
  const [info, setInfo] = useState<ScreensServerInfo | null>(null);
  useEffect(() => {
    if (open) desktopBridge?.getScreensServerInfo().then(setInfo, () => setInfo(null));
  }, [open]);
  return info;
}
