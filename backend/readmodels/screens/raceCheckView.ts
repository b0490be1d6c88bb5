import type { ClassicalResultRow } from '../../../renderer/domain/results/classicalResults';
import { isOutOfRaceStatus } from '../../../renderer/domain/results/resultRows';
import type { RaceCheckEntry, RaceCheckView } from '../../../renderer/domain/results/screenViews';
import type { TimeTrialResultRow } from '../../../renderer/domain/results/timeTrialResults';
import type { RaceModel, ResultRow } from '../raceModel';
import { isTimeTrialRow } from '../resultsPage';
import { orderSegmentOf, raceLabelOf } from './viewParts';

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
  const segmentName = orderSegmentOf(race)?.name;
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
      ...(row && resultOf(row, segmentName)),
    };
  });
}

function resultOf(row: ResultRow, segmentName: string | null | undefined): RaceCheckEntry {
  const { global_rank, gender_rank, age_group_rank, team_rank, city_rank, group_rank, group_ranks } =
    row.rankings;
  // The kiosk shows a time in place of the status: who is out of the race must not get one for a photo.
  const counts = !isOutOfRaceStatus(row.participant_status);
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
    ...(isTimeTrialRow(row) ? lapsResult(row, counts) : classicalResult(row, counts, segmentName)),
  };
}

function classicalResult(
  row: ClassicalResultRow,
  counts: boolean,
  segmentName: string | null | undefined,
): RaceCheckEntry {
  return {
    ...(counts && {
      race_time_millis: row.race_time_millis ?? undefined,
      official_time_millis: row.race_time_millis ?? undefined,
      official_segment_name: segmentName,
      pace: row.pace ?? undefined,
    }),
    ...(row.race_order_override_applied && {
      race_order_override_applied: true,
      group_race_order_segment_name: row.group_race_order_segment_name,
    }),
    segments: row.segments.map((segment, index) => ({
      id: String(index),
      name: segment.name,
      race_order_segment: segment.race_order_segment || undefined,
      segment_time_millis: segment.segment_time_millis ?? undefined,
      segment_pace: segment.segment_pace ?? undefined,
      segment_rank: segment.segment_rank ?? undefined,
    })),
  };
}

function lapsResult(row: TimeTrialResultRow, counts: boolean): RaceCheckEntry {
  return {
    race_time_millis: (counts && row.total_elapsed_time_millis) || undefined,
    segments: row.laps.map((lap) => ({
      id: String(lap.lap_no),
      name: `Lap ${lap.lap_no}`,
      segment_time_millis: lap.lap_time_millis ?? undefined,
      segment_pace: lap.lap_pace ?? undefined,
      segment_rank: lap.lap_rank ?? undefined,
    })),
  };
}
