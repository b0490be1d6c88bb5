import { useQuery } from '@apollo/client/react';
import { useMemo } from 'react';
import { GetSegmentsByRaceListDocument } from '../../data/generated/graphql';
import type { Segment } from '../../domain/generated/records';
import type { RaceScope } from '../../domain/contracts/readModels';

/** The segments of a race; null while they are not known. */
export function useRaceSegments(scope: RaceScope, isNeeded = true) {
  const { data, previousData, error, refetch } = useQuery(GetSegmentsByRaceListDocument, {
    variables: scope,
    fetchPolicy: 'cache-and-network',
    skip: !isNeeded,
  });
  const answer = data ?? previousData;
  const segments = useMemo<Segment[] | null>(
    () => (answer ? (answer.getSegmentsByRaceList ?? []).filter((segment) => segment !== null) : null),
    [answer],
  );
  return { segments, hasFailed: Boolean(error) && !segments, retry: () => refetch().catch(() => undefined) };
}
