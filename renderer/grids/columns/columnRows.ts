import type { GroupRank, Participant, Passing, RaceRankings } from '../../domain/generated/records';

// The row fields that shared columns use. If a field is missing, its cell is empty.

export type Optional<Fields> = { readonly [Field in keyof Fields]?: Fields[Field] | null };

interface RaceWinner {
  checkered_by?: string | null;
}

export type ParticipantFields = Optional<
  Omit<Participant, 'custom_fields'> & {
    /** A list of names and values, either as an array or as a JSON string. */
    custom_fields: unknown;

    primary_group_id: string;
    participantToken: string;
    checkered_by: string;
    race: RaceWinner;
    race_info: RaceWinner;
    raceDetails: RaceWinner;
  }
>;

type DeviceNames = Optional<{ name: string; label: string }>;

export type PassingFields = Optional<
  Omit<Passing, 'race_time_millis'> & {
    race_time_millis: number | string;
    race_time: string;
    race_time_display: string;
    race_time_formatted: string;
    device: DeviceNames;
    device_info: DeviceNames;
  }
>;

export type ResultFields = Optional<{
  participant_status: string;
  status: string;
  group_id: string;
  position: number;
  position_change: number | string;
  rank: number;
  rankings: Optional<Omit<RaceRankings, 'group_ranks'> & { group_ranks: GroupRank[] }>;
  pace: string;
  race_time_millis: number;
  segment_time_millis: number;
  official_time_millis: number;
  race_order_override_applied: boolean;
  group_race_order_segment_name: string;
  group_race_time_millis: number;
  /** The key is the `field` of the checkpoint's column. */
  checkpointStats: Record<string, Optional<{ timeMillis: number; rank: number; timestamp: string }>>;
}>;

export type SectorFields = Optional<{
  checkpoint_name: string;
  checkpoint_token: string;
  sector_time_millis: number;
}>;

export type LapFields = Optional<{
  participant_status: string;
  lap_no: number;
  lap_completed: boolean;
  target_laps: number;
  fastest_lap_no: number;
  lap_time_millis: number;
  accumulated_time_millis: number;
  gap_millis: number;
  interval_millis: number;
  lap_rank: number;
  lap_pace: string;
  position_change: number | string;
  sectors: readonly (SectorFields | null)[];
}>;

/** Some values have one field name in rows from the backend, and another in rows of the grid. */
type LapsRaceNumber =
  | 'completed_laps_count'
  | 'target_laps'
  | 'current_lap'
  | 'total_elapsed_time_millis'
  | 'last_lap_time_millis'
  | `${'display' | 'last'}LapTimeMillis`
  | `lap${'Gap' | 'Interval'}${'Millis' | 'Laps'}`
  | `${'' | 'tt_'}${'gap' | 'interval'}_${'millis' | 'laps'}`
  | 'lap_interval_laps'
  | `fastest_lap_${'millis' | 'no'}`
  | `fastestLap${'Millis' | 'TimeMillis' | 'Time' | 'No'}`;

export type LapsRaceFields = Optional<
  Record<LapsRaceNumber, number> &
    Record<
      'bib' | 'name' | 'lastname' | 'participant_status' | 'status' | 'pace' | 'tt_average_pace',
      string
    > & {
      laps: readonly (LapFields | null)[];
      latestLap: LapFields;
      fastestLap: LapFields;
      isFastestDisplayLap: boolean;
      isFastestLap: boolean;
      /** The key is the `field` of the sector's column. */
      sectorTimes: Record<string, Optional<{ timeMillis: number; lapNo: number }>>;
    }
>;

export type SegmentFields = Optional<{
  name: string;
  order: number;
  display_order: number;
  race_order_segment: boolean;
  group_race_order_override_tooltip: string;
  start_timestamp: string;
  end_timestamp: string;
  start_clock: string;
  end_clock: string;
  segment_time_millis: number;
  segment_pace: string;
  segment_rank: number;
}>;

export type SegmentTimesFields = Optional<{
  participant_status: string;
  segments: readonly Optional<{ name: string; segment_time_millis: number; display_time: string }>[];
}>;
