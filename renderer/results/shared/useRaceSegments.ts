import { useQuery } from '@apollo/client/react';
import { useMemo } from 'react';
import { GetSegmentsByRaceListDocument } from '../../data/generated/graphql';
import type { Segment } from '../../domain/generated/records';
import type { RaceScope } from '../../domain/contracts/readModels';

export function useRaceSegments(scope: RaceScope, isNeeded = true) {
  const { data, previousData, error, refetch } = useQuery(GetSegmentsByRaceListDocument, {
    variables: scope,
    fetchPolicy: 'cache-and-network',
    skip: !isNeeded,
  });
  const response = data ?? previousData;
  const segments = useMemo<Segment[] | null>(
    () => (response ? (response.getSegmentsByRaceList ?? []).filter((segment) => segment !== null) : null),
    [response],
  );
  return { segments, hasFailed: Boolean(error) && !segments, retry: () => refetch().catch(() => undefined) };
}
