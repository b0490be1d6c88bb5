/*
 * Collects the actions of an event into one list, newest first, together with their total and the
 * state of the device list. Four feeds, one for each action type, are queried separately and then
 * merged. The summary query supplies the total, because the feeds are limited in length. Data from
 * the previous result stays in use while a query has none of its own.
 */
import { useQuery } from '@apollo/client/react';
import {
  GetEventDevicesListDocument,
  GetPexlaActionsFeedDocument,
  GetPexlaActionsSummaryDocument,
} from '../../../data/generated/graphql';
import type { PexlaAction } from '../../../domain/generated/records';
import { isPexlaDevice, type RaceActions } from './raceNotificationsModel';

const FEED_LENGTH = 50;

/**
 * An action without either time gets an empty string and therefore sorts to the end. The times are
 * compared as text, so they must share a format whose text order is the time order.
 */
const arrivalOf = ({ processed_at, timestamp }: PexlaAction) => processed_at ?? timestamp ?? '';

/** The dock must not show "Loading" during a refetch. */
const READ_ONCE = {
  fetchPolicy: 'cache-and-network',
  nextFetchPolicy: 'cache-first',
  notifyOnNetworkStatusChange: false,
} as const;

/** Each type has its own limited list. Otherwise, many chat messages would push out the alerts. */
function useFeed(event_token: string, action_type: string) {
  const feed = useQuery(GetPexlaActionsFeedDocument, {
    ...READ_ONCE,
    variables: { event_token, action_type, limit: FEED_LENGTH },
  });
  // The query's own fields stay available, because the caller needs loading and error of each
  // feed.
  return { ...feed, actions: (feed.data ?? feed.previousData)?.getPexlaActionsFeed ?? [] };
}

export function useRaceActions(event_token: string): RaceActions {
  // These are hook calls, so their number and order must not change between renders.
  const feeds = [
    useFeed(event_token, 'RACE_NOTIFICATION'),
    useFeed(event_token, 'PENALTY_BONUS'),
    useFeed(event_token, 'STATUS_CHANGE'),
    useFeed(event_token, 'TEAM_CHAT'),
  ];
  const summary = useQuery(GetPexlaActionsSummaryDocument, { ...READ_ONCE, variables: { event_token } });
  const devices = useQuery(GetEventDevicesListDocument, { ...READ_ONCE, variables: { event_token } });

  // flatMap creates a new array, so sorting does not reorder the lists held by Apollo.
  const actions = feeds
    .flatMap((feed) => feed.actions)
    .sort((a, b) => arrivalOf(b).localeCompare(arrivalOf(a)));
  // Loading and failure are reported only while there is nothing to show. A failed refetch leaves
  // the existing actions visible.
  const isEmpty = actions.length === 0;
  return {
    actions,
    total: (summary.data ?? summary.previousData)?.getPexlaActionsSummary?.total ?? 0,
    loading: isEmpty && (summary.loading || feeds.some((feed) => feed.loading)),
    failed: isEmpty && Boolean(summary.error ?? feeds.find((feed) => feed.error)),
    loadingDevices: devices.loading,
    noPexlaDevice: !devices.loading && !devices.data?.getEventDevicesList?.some(isPexlaDevice),
  };
}
