import { useQuery, useSubscription } from '@apollo/client/react';
import { useEffect, useMemo } from 'react';
import { GetRaceInfoDocument, RaceUpdatedDocument } from '../../data/generated/graphql';
import type { Race } from '../../domain/generated/records';
import { hasCheckeredFlag } from '../../domain/results/resultRows';
import type { RaceScope } from '../../domain/contracts/readModels';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { useEventRaces } from '../../domain/stores/useEventData';

const CHECKERED_FLAG_POLL_MS = 5_000;

/** Returns the race from the event's list of races, completed with the fields of the race's own record. */
export function useRaceRecord(scope: RaceScope) {
  const { races } = useEventRaces(scope.event_token);
  const { data, refetch } = useQuery(GetRaceInfoDocument, {
    variables: scope,
    fetchPolicy: 'cache-and-network',
    notifyOnNetworkStatusChange: false,
  });

  useSubscription(RaceUpdatedDocument, {
    variables: scope,
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: () => void refetch().catch(() => undefined),
  });

  const listedRace = races.find(({ race_token }) => race_token === scope.race_token) ?? null;
  const raceInfo = data?.getRaceInfo ?? null;
  const isRaceGone = !listedRace && data?.getRaceInfo === null;
  const race = useMemo<Race | null>(
    () => (listedRace || raceInfo ? { ...listedRace, ...raceInfo } : null),
    [listedRace, raceInfo],
  );

  // The backend sends no message when the winner of a time trial gets the checkered flag, so the race is polled.
  const awaitsFlag = isTimeTrialRace(race) && !hasCheckeredFlag(race);
  useEffect(() => {
    if (!awaitsFlag) return undefined;
    let isReading = false;
    const timer = setInterval(() => {
      if (isReading) return;
      isReading = true;
      refetch()
        .catch(() => undefined)
        .finally(() => (isReading = false));
    }, CHECKERED_FLAG_POLL_MS);
    return () => clearInterval(timer);
  }, [awaitsFlag, refetch]);

  return { listedRace, race, isRaceGone, refetchRaceInfo: refetch };
}
