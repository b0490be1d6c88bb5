import type { Participant } from '../../renderer/domain/generated/records';

/** The signed-in account behind a request. */
export interface Account {
  email: string;
  /** Null until the account's record was loaded for the first time. */
  company_api_token: string | null;
}

export interface Caller {
  isLoopback: boolean;
  /** A page of the screens web server. */
  isScreen: boolean;
  /** A web page, whose request the stand-in for the cloud passes on. */
  isWeb: boolean;
  account: Account | null;
  /** As sent, valid or not; empty when nobody is signed in. */
  idToken: string;
}

const SCREEN_READS = [
  'getEventScreens',
  'getScreenView',
  'getEventConfiguration',
  'getRacesList',
  'getRaceInfo',
  'getCheckpointsList',
  'getSegmentsList',
  'getSegmentsByRaceList',
  'getGroupsList',
  'getAgeGroupsList',
  'getParticipantsRegistrationSummary',
  'getParticipantsList',
  'getParticipantInfo',
  'getKioskParticipants',
  'getPassingsFeed',
];
const SCREEN_SUBSCRIPTIONS = ['passingAdded', 'passingsAdded', 'raceReset', 'raceUpdated'];

const forEveryone = new Set([...SCREEN_READS, ...SCREEN_SUBSCRIPTIONS]);

/** The page sends `disconnectLocalDevices` while it signs out, when its token is gone. */
const forThisComputer = new Set(['getPublishedTvkNews', 'disconnectLocalDevices']);

/** Who may call what. The page only hides buttons: here is where it is decided. */
export function mayCall(caller: Caller, kind: string, field: string): boolean {
  // Anybody can have an account in the cloud, and the events here are the owner's alone.
  if (caller.isWeb) return Boolean(caller.account?.company_api_token);
  if (forEveryone.has(field)) return true;
  // Any website can have the address of a screen, where it decides what this computer's name means.
  if (!caller.isLoopback || caller.isScreen) return false;
  return caller.account !== null || kind === 'Subscription' || forThisComputer.has(field);
}

/** Which fields of a participant guests see, also in a passing. Custom fields hold whatever the organiser imports. */
const SEEN_BY_GUESTS: Record<keyof Participant, boolean> = {
  _id: true,
  event_token: true,
  participant_token: true,
  name: true,
  lastname: true,
  bib: true,
  chip: true,
  status: true,
  status_reason: false,
  participant_status: true,
  participant_status_reason: false,
  penalty_or_reward_time_seconds: true,
  penalty_or_reward_reason: true,
  gender: true,
  dob: false,
  yob: false,
  country: true,
  city: true,
  age_group: true,
  team: true,
  club: true,
  email: false,
  telephone: false,
  group_id: true,
  group_ids: true,
  tt_initial_section_missing: true,
  race_id: true,
  race_token: true,
  has_mark: true,
  custom_fields: false,
  individual_start_time: true,
  photo_asset_id: false,
  photo_status: false,
  photo_version: false,
  photo_updated_at: false,
  race_check_in_status: true,
  race_checked_in_at: true,
};

export const PERSONAL_FIELDS: ReadonlySet<string> = new Set(
  Object.entries(SEEN_BY_GUESTS).flatMap(([field, isSeen]) => (isSeen ? [] : field)),
);
