import { useQuery } from '@apollo/client/react';
import { useMemo } from 'react';
import { GetPassingsByRaceSegmentPageDocument } from '../../data/generated/graphql';
import { useRefetchWhenQuiet } from '../../data/live/useRefetchWhenQuiet';
import { useReloadAfterReset } from '../../data/read-models/useReloadAfterReset';
import { normalizePage, type RaceScope } from '../../domain/contracts/readModels';
import { LOCAL_REFETCH_DEBOUNCE_MS } from '../../domain/stores/passingEvents';
import type { ParticipantFields, ResultFields } from '../../grids/columns/columnRows';
import { usePagedSearch } from '../../grids/state/usePagedSearch';
import { useCloudRebuild } from '../shared/useCloudRebuild';
import { partReader } from '../shared/partReader';
import type { StandingsPage } from '../shared/StandingsGrid';

export type SegmentRow = ParticipantFields & ResultFields;

const NO_ROWS: SegmentRow[] = [];

/** The page is refetched when the times change. It stays visible while the next page loads. */
export function useSegmentPage(scope: RaceScope, segment_token: string) {
  const { event_token } = scope;
  const list = usePagedSearch('segment');
  const variables = { event_token, segment_token, ...list.window };
  const query = useQuery(GetPassingsByRaceSegmentPageDocument, {
    variables,
    fetchPolicy: 'cache-and-network',
  });
  const response = (query.data ?? query.previousData)?.getPassingsByRaceSegmentPage;
  const page = useMemo(
    () => normalizePage<{ items?: SegmentRow[]; total_count?: number }>(response),
    [response],
  );

  const refetch = () => query.refetch().catch(() => undefined);
  useRefetchWhenQuiet(scope, LOCAL_REFETCH_DEBOUNCE_MS, refetch);
  useReloadAfterReset(scope, { staleQueries: [], forget: () => undefined, refetch });
  const isRebuilding = useCloudRebuild({ eventToken: event_token, readModels: [page], polled: query });

  const shownPage: StandingsPage<SegmentRow> = {
    rows: page?.items ?? NO_ROWS,
    total: page?.total_count ?? 0,
    isLoading: query.loading || isRebuilding,
    hasFailed: Boolean(query.error),
    list,
    readPart: partReader(async (part) => {
      const request = { variables: { ...variables, ...part }, fetchPolicy: 'no-cache' } as const;
      const { data } = await query.client.query({ query: GetPassingsByRaceSegmentPageDocument, ...request });
      return data?.getPassingsByRaceSegmentPage;
    }),
    refetch,
  };
  return { page: shownPage, isTotalKnown: page !== null };
}
