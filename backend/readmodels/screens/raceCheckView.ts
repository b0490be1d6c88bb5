import type { ClassicalResultRow } from '../../../renderer/domain/results/classicalResults';
import {
  packRecords,
  type FieldsOf,
  type PackedRecords,
} from '../../../renderer/domain/results/packedRecords';
import { resultTimeOf } from '../../../renderer/domain/results/resultRows';
import type { RaceCheckView } from '../../../renderer/domain/results/screenViews';
import type { TimeTrialResultRow } from '../../../renderer/domain/results/timeTrialResults';
import type { StoredParticipant } from '../../storage/records';
import type { RaceModel, ResultRow } from '../raceModel';
import { isTimeTrialRow } from '../resultsPage';
import { raceLabelOf } from './viewParts';

/**
 * The view is packed, because it contains all participants, is sent every few seconds and has to fit into the cloud's
 * size limit.
 */
export function raceCheckView(races: readonly RaceModel[]): RaceCheckView {
  return {
    packed_entries: races.map((race) => race.cached('entries of kiosks', () => entriesOf(race))),
    races: races.map(({ token, race }) => ({
      race_token: token,
      process_passings: race.process_passings === true,
    })),
  };
}

interface Entry {
  participant: StoredParticipant;
  row?: ResultRow;
  /** Null unless the participant has finished. The kiosk shows this time instead of the status. */
  time: number | null;
}
type EntryFields = Record<string, FieldsOf<Entry>>;

function entriesOf(race: RaceModel): PackedRecords {
  // The view compresses better in the order of the ranking, because neighbours have similar values.
  const rows = new Map<string, ResultRow | undefined>(
    race.results.map((row) => [row.participant_token ?? '', row]),
  );
  const participants = new Map(race.participants.map((each) => [each.participant_token, each]));
  for (const token of participants.keys()) if (!rows.has(token)) rows.set(token, undefined);
  const entries = [...rows].flatMap(([token, row]): Entry[] => {
    const participant = participants.get(token);
    return participant ? [{ participant, row, time: resultTimeOf(row) }] : [];
  });

  const label = raceLabelOf(race);
  const date = race.race.start_timestamp?.slice(0, 10);
  const own = (field: keyof StoredParticipant) => (entry: Entry) => entry.participant[field] || null;
  const ranked = (field: keyof ResultRow['rankings']) => (entry: Entry) => entry.row?.rankings[field];
  return packRecords(entries, {
    bib: own('bib'),
    race_label: () => label,
    race_date: () => date,
    name: own('name'),
    lastname: own('lastname'),
    gender: own('gender'),
    age_group: own('age_group'),
    group_id: own('group_id'),
    team: own('team'),
    city: own('city'),
    country: own('country'),
    participant_status: own('status'),
    rankings: {
      global_rank: ranked('global_rank'),
      gender_rank: ranked('gender_rank'),
      age_group_rank: ranked('age_group_rank'),
      team_rank: ranked('team_rank'),
      city_rank: ranked('city_rank'),
      group_rank: ranked('group_rank'),
      group_ranks: ranked('group_ranks'),
    },
    initial_section: { time_millis: ({ row }) => row?.initial_section?.time_millis },
    race_time_millis: ({ time }) => time,
    ...(race.isTimeTrial ? lapsResult(race.results as TimeTrialResultRow[]) : classicalResult(race)),
  });
}

function classicalResult({ results, orderSegment }: RaceModel): EntryFields {
  const rowOf = ({ row }: Entry) => row as ClassicalResultRow | undefined;
  const withTime =
    <Value>(valueOf: (row: ClassicalResultRow) => Value) =>
    (entry: Entry) =>
      entry.time === null ? null : valueOf(rowOf(entry)!);
  const result = {
    official_time_millis: ({ time }: Entry) => time,
    official_segment_name: withTime(() => orderSegment?.name),
    pace: withTime((row) => row.pace),
  };
  const listed = (results[0] as ClassicalResultRow | undefined)?.segments ?? [];
  const official = listed.findIndex(({ segment_token }) => segment_token === orderSegment?.segment_token);

  const segments = listed.map(({ name }, index): EntryFields => {
    if (index === official) {
      // The official segment shows the participant's result: the time with penalties, and the overall place.
      return {
        name: withTime(() => name),
        race_order_segment: withTime(() => true),
        segment_time_millis: result.official_time_millis,
        segment_pace: result.pace,
        segment_rank: withTime((row) => row.rankings.global_rank),
      };
    }
    const segmentOf = (entry: Entry) => {
      const row = rowOf(entry);
      const segment = row?.segments[index];
      const revealsResult = (segment?.end_timestamp ?? '') === row?.segments[official]?.end_timestamp;
      return entry.time === null && revealsResult ? undefined : segment;
    };
    return {
      name: (entry) => segmentOf(entry) && name,
      segment_time_millis: (entry) => segmentOf(entry)?.segment_time_millis,
      segment_pace: (entry) => segmentOf(entry)?.segment_pace,
      segment_rank: (entry) => segmentOf(entry)?.segment_rank,
    };
  });
  return {
    ...result,
    race_order_override_applied: (entry) => rowOf(entry)?.race_order_override_applied || null,
    group_race_order_segment_name: (entry) =>
      rowOf(entry)?.race_order_override_applied ? rowOf(entry)!.group_race_order_segment_name : null,
    segments,
  };
}

function lapsResult(rows: readonly TimeTrialResultRow[]): EntryFields {
  const maxLaps = rows.reduce((count, { laps }) => Math.max(count, laps.length), 0);
  const segments = Array.from({ length: maxLaps }, (_, index): EntryFields => {
    const lapOf = ({ row }: Entry) => (row && isTimeTrialRow(row) ? row.laps[index] : undefined);
    return {
      lap_no: (entry) => lapOf(entry)?.lap_no,
      segment_time_millis: (entry) => lapOf(entry)?.lap_time_millis,
      segment_pace: (entry) => lapOf(entry)?.lap_pace,
      // Only finishers have a place, as on the segments of a classical race.
      segment_rank: (entry) => (entry.time === null ? null : lapOf(entry)?.lap_rank),
    };
  });
  return { segments };
}
