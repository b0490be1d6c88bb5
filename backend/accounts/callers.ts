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

/** What guests do not see of a participant, also in a passing. Custom fields hold whatever the organiser imports. */
export const PERSONAL_FIELDS: ReadonlySet<string> = new Set([
  'email',
  'telephone',
  'dob',
  'yob',
  'custom_fields',
  'status_reason',
  'participant_status_reason',
  'photo_asset_id',
  'photo_status',
  'photo_version',
  'photo_updated_at',
]);
