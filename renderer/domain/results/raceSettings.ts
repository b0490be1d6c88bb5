import type { Participant, Race, Segment } from '../generated/records';
import {
  getRaceStartDate,
  groupRankingSegment,
  groupTimeDifferenceSeconds,
  isSameSegment,
  raceOrderSegment,
  segmentOverridesGroup,
  segmentsOfRace,
  type EventForRace,
} from './builderPrimitives';

export interface RaceSettings {
  /** Changes whenever one of the settings changes. */
  key: string;
  race: Race;
  start: number;
  segments: Segment[];
  raceOrderSegment: Segment | undefined;
  timingOfGroup(groupId: Participant['group_id']): GroupTiming;
}

export interface GroupTiming {
  differenceSeconds: number;
  rankingSegment: Segment | undefined;
  isOverride: boolean;
}

export function readRaceSettings(
  event: EventForRace | null | undefined,
  raceToken: string | null | undefined,
): RaceSettings | null {
  const start = getRaceStartDate(event, raceToken);
  const race = event?.races?.find(({ race_token }) => race_token === raceToken);
  if (!event || !race || start === null) return null;

  const segments = segmentsOfRace(event, raceToken);
  const orderSegment = raceOrderSegment(segments);
  const timings = new Map<Participant['group_id'], GroupTiming>();

  function readGroupTiming(groupId: Participant['group_id']): GroupTiming {
    const rankingSegment = groupRankingSegment(segments, groupId);
    return {
      differenceSeconds: groupTimeDifferenceSeconds(event!.groups, groupId),
      rankingSegment,
      isOverride:
        segmentOverridesGroup(rankingSegment, groupId) && !isSameSegment(rankingSegment, orderSegment),
    };
  }

  return {
    key: JSON.stringify([raceToken, start, race.checkpoints, segments, event.groups, event.gender_mapping]),
    race,
    start,
    segments,
    raceOrderSegment: orderSegment,
    timingOfGroup(groupId) {
      const timing = timings.get(groupId) ?? readGroupTiming(groupId);
      timings.set(groupId, timing);
      return timing;
    },
  };
}
