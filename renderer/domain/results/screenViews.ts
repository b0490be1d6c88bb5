import type { EventConfiguration, EventScreen, RaceRankings } from '../generated/records';
import type { PackedRecords } from './packedRecords';
import type { PauseSource, RaceLimit } from '../rules/raceClock';

/*
 * The data that the backend prepares for each type of live screen. Strings are ready to display. Instants are epoch
 * milliseconds, because viewers may be in another time zone. All fields are optional, because the data can come through
 * the cloud from another version of TVK.
 */

type Text = string | null;

export type SnapshotEvent = Pick<
  EventConfiguration,
  'event_token' | 'gender_mapping' | 'name' | 'edition' | 'location' | 'start_date' | 'timekeeping'
> & { races?: ViewRace[] | null };

export interface ScreenViewResponse {
  /**
   * A display sends this value back as `known_version`. If the view has not changed, the response contains only
   * `unchanged`.
   */
  version?: string;
  unchanged?: boolean;
  /** The screen for which the view was built, without its code. Older versions do not send this field. */
  screen?: EventScreen;
  view?: ScreenView | null;
  event?: SnapshotEvent | null;
}

/** The whole response if the display already has the current view. */
export const UNCHANGED = JSON.stringify({ unchanged: true } satisfies ScreenViewResponse);

export type ScreenView = LastArrivalsView | PodiumsView | CheckpointInfoView | ShowcaseView | RaceCheckView;

export interface RaceClockFields extends RaceLimit {
  start_timestamp?: string | number | null;
  process_passings?: boolean | null;
  pauses?: readonly PauseSource[] | null;
}

export interface ViewRace extends RaceClockFields {
  race_token?: Text;
  label?: Text;
  name?: Text;
}

interface ScreenPerson {
  id?: string;
  bib?: Text;
  name?: Text;
  gender?: Text;
  team?: Text;
  category?: Text;
  country?: Text;
}

export interface ScreenRanking extends ScreenPerson {
  place?: number | null;
  /** Set only in a laps race. */
  laps?: Text;
  time?: Text;
  gap?: Text;
  ranking_segment?: Text;
}

export interface ScreenArrival extends ScreenRanking {
  participantToken?: Text;
  timestamp?: number;
}

export interface LastArrivalsRace extends ViewRace {
  /** Newest first. */
  arrivals?: ScreenArrival[];
  winner?: ScreenArrival | null;
  has_order_segment?: boolean;
  segment_label?: Text;
}

export interface LastArrivalsView {
  races?: LastArrivalsRace[];
  pin_winner?: boolean | null;
  visible_rows?: number | null;
}

export interface PodiumScreenGroup {
  id?: string;
  code?: Text;
  label?: Text;
  ranking_segment?: Text;
  rankings?: ScreenRanking[];
}

export interface PodiumsView {
  races?: ViewRace[];
  selections?: { key?: Text; race_token?: Text; podium_type?: Text; groups?: PodiumScreenGroup[] }[];
}

export interface CheckpointScreenRow extends ScreenPerson {
  status?: Text;
  lapId?: number | null;
  time?: Text;
  lap?: Text;
  clock?: Text;
  timestamp?: number;
}

interface CheckpointScreenSelection extends RaceClockFields {
  key?: Text;
  race_token?: Text;
  checkpoint_token?: Text;
  race_label?: Text;
  checkpoint_label?: Text;
  rows?: CheckpointScreenRow[];
}

export interface CheckpointInfoView {
  selections?: CheckpointScreenSelection[];
  visible_rows?: number | null;
}

interface ShowcaseArrival extends ScreenArrival {
  raceToken?: Text;
  race_token?: Text;
  raceLabel?: Text;
  race_label?: Text;
}

export interface ShowcaseView {
  races?: ViewRace[];
  arrivals?: ShowcaseArrival[];
  /** By race token. */
  podiums?: Record<string, { male?: ScreenRanking[]; female?: ScreenRanking[] }>;
}

export interface RaceCheckSegment {
  id?: Text;
  name?: Text;
  /** Set for laps, which have a number instead of a name. */
  lap_no?: number | null;
  race_order_segment?: boolean;
  segment_time_millis?: number | null;
  segment_pace?: Text;
  segment_rank?: number | null;
}

export interface RaceCheckEntry extends Omit<ScreenPerson, 'category'> {
  race_label?: Text;
  race_date?: Text;
  lastname?: Text;
  age_group?: Text;
  group_id?: Text;
  city?: Text;
  participant_status?: Text;
  pace?: Text;
  rankings?: RaceRankings | null;
  initial_section?: { time_millis?: number | null } | null;
  race_order_override_applied?: boolean;
  group_race_order_segment_name?: Text;
  race_time_millis?: number | null;
  official_time_millis?: number | null;
  official_segment_name?: Text;
  /** In course order. In a laps race, the segments are the laps. */
  segments?: RaceCheckSegment[];
}

export interface RaceCheckView {
  /** One list per race. Older versions send `entries` instead, which is not packed. */
  packed_entries?: PackedRecords[];
  entries?: RaceCheckEntry[];
  races?: ViewRace[];
}
