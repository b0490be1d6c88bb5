import { useQuery } from '@apollo/client/react';
import { GetResultsByRacePageDocument } from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import type { Race, Segment } from '../../domain/generated/records';
import { getLeaderLaps } from '../../domain/results/resultRows';
import { RACE_VIEW_BUFFER_MS } from '../../domain/stores/passingEvents';
import { useRefetchInMenu } from '../../tabs/useRefetchInMenu';
import { isLapsRace } from '../../ui/menus/raceIcon';

interface RaceSegmentCountProps {
  eventToken: string;
  race: Race;
  segments: readonly Segment[];
}

/** In a laps race, every lap is a segment, so this is the number of laps of the leader. */
export function RaceSegmentCount({ eventToken, race, segments }: RaceSegmentCountProps) {
  if (!isLapsRace(race.timing_format)) return segments.length;
  return <LeaderLaps eventToken={eventToken} raceToken={race.race_token ?? ''} />;
}

function LeaderLaps({ eventToken, raceToken }: { eventToken: string; raceToken: string }) {
  const { data, refetch } = useQuery(GetResultsByRacePageDocument, {
    variables: {
      event_token: eventToken,
      race_token: raceToken,
      kind: 'TIME_TRIAL',
      offset: 0,
      limit: 1,
      include_non_finishers: true,
    },
    // Participants complete laps while the menu is closed, so the cached count may be outdated.
    fetchPolicy: 'cache-and-network',
    skip: !eventToken || !raceToken,
  });
  useRefetchInMenu({ event_token: eventToken, race_token: raceToken }, RACE_VIEW_BUFFER_MS, refetch);
  const page = parseJsonObject<{ items?: Parameters<typeof getLeaderLaps>[0] }>(data?.getResultsByRacePage);
  return getLeaderLaps(page?.items);
}
