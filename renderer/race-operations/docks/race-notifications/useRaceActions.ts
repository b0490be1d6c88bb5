import { useQuery } from '@apollo/client/react';
import {
  GetEventDevicesListDocument,
  GetPexlaActionsFeedDocument,
  GetPexlaActionsSummaryDocument,
} from '../../../data/generated/graphql';
import { isPexlaDevice, type RaceActions } from './raceNotificationsModel';

const FEED_LENGTH = 50;

/** Whoever hears of a new action has them read again; that is no time of loading. */
const READ_ONCE = {
  fetchPolicy: 'cache-and-network',
  nextFetchPolicy: 'cache-first',
  notifyOnNetworkStatusChange: false,
} as const;

export function useRaceActions(event_token: string): RaceActions {
  const feed = useQuery(GetPexlaActionsFeedDocument, {
    ...READ_ONCE,
    variables: { event_token, limit: FEED_LENGTH },
  });
  const summary = useQuery(GetPexlaActionsSummaryDocument, { ...READ_ONCE, variables: { event_token } });
  const devices = useQuery(GetEventDevicesListDocument, { ...READ_ONCE, variables: { event_token } });

  const actions = (feed.data ?? feed.previousData)?.getPexlaActionsFeed ?? [];
  const isEmpty = actions.length === 0;
  return {
    actions,
    total: (summary.data ?? summary.previousData)?.getPexlaActionsSummary?.total ?? 0,
    loading: isEmpty && (feed.loading || summary.loading),
    failed: isEmpty && Boolean(feed.error ?? summary.error),
    loadingDevices: devices.loading,
    noPexlaDevice: !devices.loading && !devices.data?.getEventDevicesList?.some(isPexlaDevice),
  };
}
