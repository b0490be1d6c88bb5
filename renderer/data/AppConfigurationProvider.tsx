/*
 * Loads the data that many screens need and shares it through one React context: the application
 * version, the update state, the cloud age groups and the configuration of the open event. The two
 * queries depend on the tokens passed as props, and an empty token skips its query. Components
 * read the result with `useAppConfiguration`.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import { createContext, useContext, useMemo, type ReactNode } from 'react';
import type { AppUpdateState } from '../../main/bridge/records';
import {
  GetCloudAgeGroupsGroupsListDocument,
  GetEventConfigurationDocument,
  type GetCloudAgeGroupsGroupsListQuery,
  type GetEventConfigurationQuery,
} from './generated/graphql';
import { useApplicationVersion } from './useApplicationVersion';

export type EventConfig = NonNullable<GetEventConfigurationQuery['getEventConfiguration']>;
type CloudAgeGroups = NonNullable<GetCloudAgeGroupsGroupsListQuery['getCloudAgeGroupsGroupsList']>;

interface AppConfiguration {
  /** Empty until the main process has reported it. */
  appVersion: string;
  appUpdate: AppUpdateState | null;
  /** Predefined, by country. Null until loaded and while signed out. */
  cloudAgeGroups: CloudAgeGroups | null;
  /** Null until loaded and on the home screen. */
  eventConfig: EventConfig | null;
  refetchEventConfig: () => Promise<unknown>;
}

/**
 * Components outside a provider get these defaults, so they need no check for a missing context.
 */
const AppConfigurationContext = createContext<AppConfiguration>({
  appVersion: '',
  appUpdate: null,
  cloudAgeGroups: null,
  eventConfig: null,
  refetchEventConfig: () => Promise.resolve(),
});

export function useAppConfiguration(): AppConfiguration {
  return useContext(AppConfigurationContext);
}

interface AppConfigurationProviderProps {
  company_api_token: string;
  event_token: string;
  children: ReactNode;
}

export function AppConfigurationProvider({
  company_api_token,
  event_token,
  children,
}: AppConfigurationProviderProps) {
  const { appVersion, appUpdate } = useApplicationVersion();
  // `network-only` ignores cached groups when the query starts, so the list is requested again for
  // a new token.
  const ageGroups = useQuery(
    GetCloudAgeGroupsGroupsListDocument,
    company_api_token ? { variables: { company_api_token }, fetchPolicy: 'network-only' } : skipToken,
  );
  // Cached data is shown at once while a request updates it. Afterwards `cache-first` keeps cache
  // updates from causing more requests. With `returnPartialData`, fields may be missing at first,
  // although the cast to `EventConfig` below hides this from the type checker.
  const { data, refetch } = useQuery(
    GetEventConfigurationDocument,
    event_token
      ? {
          variables: { event_token },
          fetchPolicy: 'cache-and-network',
          nextFetchPolicy: 'cache-first',
          returnPartialData: true,
        }
      : skipToken,
  );

  const cloudAgeGroups = ageGroups.data?.getCloudAgeGroupsGroupsList ?? null;
  // With an empty token the expression ends in `'' || null`, so no configuration remains after the
  // event is left.
  const eventConfig = (event_token && (data?.getEventConfiguration as EventConfig | undefined)) || null;
  // The memo keeps the same object between renders, so consumers render again only when a listed
  // value changes. The wrapper calls `refetch` without arguments, so nothing a caller passes is
  // taken for query variables.
  const value = useMemo(
    () => ({ appVersion, appUpdate, cloudAgeGroups, eventConfig, refetchEventConfig: () => refetch() }),
    [appVersion, appUpdate, cloudAgeGroups, eventConfig, refetch],
  );
  return <AppConfigurationContext value={value}>{children}</AppConfigurationContext>;
}
