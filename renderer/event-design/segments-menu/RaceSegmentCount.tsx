import { useQuery } from '@apollo/client/react';
import { GetResultsByRacePageDocument } from '../../data/generated/graphql';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import type { Race, Segment } from '../../domain/generated/records';
import { getLeaderLaps } from '../../domain/results/resultRows';
import { RACE_VIEW_BUFFER_MS } from '../../domain/stores/passingEvents';
import { useRefetchInMenu } from '../../tabs/useRefetchInMenu';
import { isLapsRace } from '../../ui/menus/raceIcon';

interface RaceSegmentCountProps {
  eventToken: string;
  race: Race;
  /** Of this race. */
  segments: readonly Segment[];
}

/** How many segments a race has; a laps race has one for each lap of its leader. */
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
    // Laps are run while the menu is closed, too.
    fetchPolicy: 'cache-and-network',
    skip: !eventToken || !raceToken,
  });
  useRefetchInMenu({ event_token: eventToken, race_token: raceToken }, RACE_VIEW_BUFFER_MS, refetch);
  const page = parseJsonAnswer<{ items?: Parameters<typeof getLeaderLaps>[0] }>(data?.getResultsByRacePage);
  return getLeaderLaps(page?.items);
}
