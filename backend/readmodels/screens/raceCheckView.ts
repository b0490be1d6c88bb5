import type { Segment } from '../../../renderer/domain/generated/records';
import type { ClassicalResultRow, SegmentTime } from '../../../renderer/domain/results/classicalResults';
import { resultTimeOf } from '../../../renderer/domain/results/resultRows';
import type { RaceCheckEntry, RaceCheckView } from '../../../renderer/domain/results/screenViews';
import type { TimeTrialResultRow } from '../../../renderer/domain/results/timeTrialResults';
import type { RaceModel, ResultRow } from '../raceModel';
import { isTimeTrialRow } from '../resultsPage';
import { raceLabelOf } from './viewParts';

// This view holds the whole field and travels every few seconds: what is empty is left out of it.

export function raceCheckView(races: readonly RaceModel[]): RaceCheckView {
  return {
    entries: races.flatMap((race) => race.kept('entries of kiosks', () => entriesOf(race))),
    races: races.map(({ token, race }) => ({
      race_token: token,
      process_passings: race.process_passings === true,
    })),
  };
}

function entriesOf(race: RaceModel): RaceCheckEntry[] {
  const results = new Map(race.results.map((row) => [row.participant_token, row]));
  const { orderSegment } = race;
  return race.participants.map((participant) => {
    const row = results.get(participant.participant_token);
    return {
      id: participant.participant_token,
      bib: participant.bib,
      race_label: raceLabelOf(race),
      name: participant.name || undefined,
      lastname: participant.lastname || undefined,
      gender: participant.gender || undefined,
      age_group: participant.age_group || undefined,
      group_id: participant.group_id || undefined,
      team: participant.team || undefined,
      city: participant.city || undefined,
      country: participant.country || undefined,
      participant_status: participant.status,
      ...(row && resultOf(row, orderSegment)),
    };
  });
}

function resultOf(row: ResultRow, orderSegment: Segment | undefined): RaceCheckEntry {
  const { global_rank, gender_rank, age_group_rank, team_rank, city_rank, group_rank, group_ranks } =
    row.rankings;
  return {
    rankings: {
      global_rank: global_rank ?? undefined,
      gender_rank: gender_rank ?? undefined,
      age_group_rank: age_group_rank ?? undefined,
      team_rank: team_rank ?? undefined,
      city_rank: city_rank ?? undefined,
      group_rank: group_rank ?? undefined,
      group_ranks: group_ranks?.length ? group_ranks : undefined,
    },
    initial_section: row.initial_section && { time_millis: row.initial_section.time_millis },
    ...(isTimeTrialRow(row) ? lapsResult(row) : classicalResult(row, orderSegment)),
  };
}

// The kiosk shows a time in place of the status: only a finisher may get one for a photo.

function classicalResult(row: ClassicalResultRow, orderSegment: Segment | undefined): RaceCheckEntry {
  const time = resultTimeOf(row);
  const official = row.segments.find(({ segment_token }) => segment_token === orderSegment?.segment_token);
  const tellsResult = (segment: SegmentTime) =>
    segment === official || (segment.end_timestamp ?? '') === official?.end_timestamp;
  return {
    ...(time !== null && {
      race_time_millis: time,
      official_time_millis: time,
      official_segment_name: orderSegment?.name,
      pace: row.pace ?? undefined,
    }),
    ...(row.race_order_override_applied && {
      race_order_override_applied: true,
      group_race_order_segment_name: row.group_race_order_segment_name,
    }),
    segments: row.segments
      .filter((segment) => time !== null || !tellsResult(segment))
      .map((segment, index) => {
        // Shown as the official result, so with its penalty and its place.
        const isOfficial = segment === official;
        const shown = isOfficial
          ? { millis: time, pace: row.pace, rank: row.rankings.global_rank }
          : { millis: segment.segment_time_millis, pace: segment.segment_pace, rank: segment.segment_rank };
        return {
          id: String(index),
          name: segment.name,
          race_order_segment: isOfficial || undefined,
          segment_time_millis: shown.millis ?? undefined,
          segment_pace: shown.pace ?? undefined,
          segment_rank: shown.rank ?? undefined,
        };
      }),
  };
}

function lapsResult(row: TimeTrialResultRow): RaceCheckEntry {
  return {
    race_time_millis: resultTimeOf(row) ?? undefined,
    segments: row.laps.map((lap) => ({
      id: String(lap.lap_no),
      name: `Lap ${lap.lap_no}`,
      segment_time_millis: lap.lap_time_millis ?? undefined,
      segment_pace: lap.lap_pace ?? undefined,
      segment_rank: lap.lap_rank ?? undefined,
    })),
  };
}
