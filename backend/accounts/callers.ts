import type { Participant } from '../../renderer/domain/generated/records';

export interface Account {
  email: string;
  /** Null until the account's record has been loaded once. */
  company_api_token: string | null;
}

export interface Caller {
  isLoopback: boolean;
  /** Whether the caller is a page of the screens web server. */
  isScreen: boolean;
  /** Whether the request was forwarded by the stand-in for the cloud. */
  isWeb: boolean;
  account: Account | null;
  /** The token as the client sent it, whether it is valid or not. Empty if nobody is signed in. */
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

/**
 * Operations that this computer's page may call without a token. The page has no token any more when it calls
 * `disconnectLocalDevices` during the sign-out.
 */
const forThisComputer = new Set(['getPublishedTvkNews', 'disconnectLocalDevices']);

/** The page only hides buttons, so the actual check must be here. */
export function mayCall(caller: Caller, kind: string, field: string): boolean {
  // Anyone can have a cloud account, but the events on this computer belong to its owner.
  if (caller.isWeb) return Boolean(caller.account?.company_api_token);
  if (forEveryone.has(field)) return true;
  // On an untrusted network, another website could pretend to be a screen by using this computer's name.
  if (!caller.isLoopback || caller.isScreen) return false;
  return caller.account !== null || kind === 'Subscription' || forThisComputer.has(field);
}

/**
 * Whether remote clients may see each field of a participant. Custom fields can contain anything that the organiser
 * imports.
 */
const VISIBLE_TO_REMOTE_CLIENTS: Record<keyof Participant, boolean> = {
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
  Object.entries(VISIBLE_TO_REMOTE_CLIENTS).flatMap(([field, isVisible]) => (isVisible ? [] : field)),
);
