/*
 * Sends the GraphQL requests of the camera pages and turns every answer into either a value or an
 * error with a code. Each method of the client passes a root field and its variables to `send`,
 * which checks the address, gets a token, posts the matching document and unwraps the field. Lists
 * arrive in pages, which `pagesOf` reads one after another by cursor.
 */
import { getIdToken } from '../../../data/session/authSession';
import { settings } from '../../../settings';
import { isServiceEndpoint, STAND_IN_ORIGIN } from './vistrelAddresses';
import type {
  VistrelCamera,
  VistrelCameraPage,
  VistrelPlaybackGrant,
  VistrelRecording,
  VistrelRecordingPage,
} from './vistrelRecords';

/**
 * Applies to each request separately, so reading several pages may take longer in total.
 */
const TIMEOUT_MS = 15_000;

const VISTREL_RECORDING_FIELDS = `id eventToken checkpointToken eventName checkpointName phase startedAt endedAt
  deadlineAt archiveExpiresAt recordedSeconds pendingSeconds pendingBytes lastStatusAt clockBasis playbackAvailable`;
const VISTREL_CAMERA_FIELDS = `id name revision canManage captureEnabled
  assignment { eventToken eventName checkpointToken checkpointName }
  activeRecording { ${VISTREL_RECORDING_FIELDS} }
  recordingSummary { availableCount latestRecordingAt }`;
const VISTREL_ACCESS_FIELDS = 'authorized status';

/** Keyed by root field. They have no generated types, because the camera service has its own schema. */
const DOCUMENTS = {
  vistrels: `query TvkVistrels($eventToken: ID, $cursor: String) {
    vistrels(eventToken: $eventToken, cursor: $cursor, limit: 20) {
      items { ${VISTREL_CAMERA_FIELDS} } nextCursor canManage access { ${VISTREL_ACCESS_FIELDS} }
    }
  }`,
  vistrel: `query TvkVistrel($id: ID!, $eventToken: ID!) {
    vistrel(id: $id, eventToken: $eventToken) { ${VISTREL_CAMERA_FIELDS} access { ${VISTREL_ACCESS_FIELDS} } }
  }`,
  vistrelRecordings: `query TvkVistrelRecordings($cameraId: ID!, $eventToken: ID!, $cursor: String) {
    vistrelRecordings(cameraId: $cameraId, eventToken: $eventToken, cursor: $cursor, limit: 20) {
      items { ${VISTREL_RECORDING_FIELDS} } nextCursor
    }
  }`,
  assignVistrel: `mutation TvkAssignVistrel($id: ID!, $eventToken: ID!, $checkpointToken: ID!, $expectedRevision: Int!) {
    assignVistrel(id: $id, eventToken: $eventToken, checkpointToken: $checkpointToken, expectedRevision: $expectedRevision) {
      ${VISTREL_CAMERA_FIELDS}
    }
  }`,
  unassignVistrel: `mutation TvkUnassignVistrel($id: ID!, $eventToken: ID!, $expectedRevision: Int!) {
    unassignVistrel(id: $id, eventToken: $eventToken, expectedRevision: $expectedRevision) { ${VISTREL_CAMERA_FIELDS} }
  }`,
  finishVistrelRecording: `mutation TvkFinishVistrel($recordingId: ID!, $eventToken: ID!) {
    finishVistrelRecording(recordingId: $recordingId, eventToken: $eventToken) { ${VISTREL_RECORDING_FIELDS} }
  }`,
  createVistrelPlayback: `mutation TvkVistrelPlayback($recordingId: ID!, $eventToken: ID!) {
    createVistrelPlayback(recordingId: $recordingId, eventToken: $eventToken) {
      recordingId baseUrl token expiresAt serverTime
    }
  }`,
};

/**
 * For requests that contain a token. They must not be redirected or cached, and must not send cookies or a referrer.
 */
export const PRIVATE_REQUEST: RequestInit = {
  credentials: 'omit',
  cache: 'no-store',
  redirect: 'error',
  referrerPolicy: 'no-referrer',
};

/**
 * GraphQL can report errors in a response with status 200, and can set a failed field to null, so
 * both parts have to be checked.
 */
interface ServiceResponse<Value> {
  data?: Record<string, Value | null> | null;
  errors?: { message?: string }[];
}

/** If a request fails, the message of the error is a code such as VISTREL_NOT_FOUND. */
export function createVistrelClient({
  url = settings.cameraGraphqlUrl,
  standInOrigin = STAND_IN_ORIGIN,
  token = (): Promise<string> => getIdToken(),
  fetcher = (address: string, request: RequestInit) => fetch(address, request),
} = {}) {
  // `field` selects the document and is also the key of the result, so each key in `DOCUMENTS`
  // must equal the root field that its document queries.
  async function send<Value>(field: keyof typeof DOCUMENTS, variables: object): Promise<Value> {
    // This check comes before the token is requested, so a refused address never gets as far as a
    // request with credentials.
    if (!isServiceEndpoint(url, standInOrigin)) throw new Error('VISTREL_UNAVAILABLE');
    const idToken = await token();
    if (!idToken) throw new Error('VISTREL_SIGN_IN_REQUIRED');

    const response = await fetcher(url, {
      ...PRIVATE_REQUEST,
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: idToken },
      body: JSON.stringify({ query: DOCUMENTS[field], variables }),
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    // The body is read before the status is checked, because a refusal with an error status may
    // carry a more exact code in its errors.
    const { data, errors } = (await response.json()) as ServiceResponse<Value>;
    if (!response.ok || errors?.length) {
      // The status decides only if the message contains no code: a 403 with the message "No."
      // becomes VISTREL_SIGN_IN_REQUIRED, a 500 without errors VISTREL_UNAVAILABLE.
      const fallback = [401, 403].includes(response.status)
        ? 'VISTREL_SIGN_IN_REQUIRED'
        : 'VISTREL_UNAVAILABLE';
      // Only the code is kept from the first error, and the rest of the message is dropped. The
      // pattern stops at the first other character, so "Failed: VISTREL_REVISION_CONFLICT." yields
      // the code without the full stop.
      throw new Error(/VISTREL_[A-Z_]+/.exec(errors?.[0]?.message ?? '')?.[0] ?? fallback);
    }
    const value = data?.[field];
    // Callers can therefore rely on a value. An empty object or list is passed on as it is.
    if (value == null) throw new Error('VISTREL_UNAVAILABLE');
    return value;
  }

  return {
    /** Returns all cameras of the company if `eventToken` is omitted. */
    list: (eventToken?: string, cursor?: string) =>
      send<VistrelCameraPage>('vistrels', { eventToken, cursor }),
    get: (id: string, eventToken: string) => send<VistrelCamera>('vistrel', { id, eventToken }),
    recordings: (cameraId: string, eventToken: string, cursor?: string) =>
      send<VistrelRecordingPage>('vistrelRecordings', { cameraId, eventToken, cursor }),
    // `expectedRevision` is the revision that the caller last saw. If the camera has changed
    // since, the service answers VISTREL_REVISION_CONFLICT instead of overwriting the change.
    assign: (id: string, eventToken: string, checkpointToken: string, expectedRevision: number) =>
      send<VistrelCamera>('assignVistrel', { id, eventToken, checkpointToken, expectedRevision }),
    unassign: (id: string, eventToken: string, expectedRevision: number) =>
      send<VistrelCamera>('unassignVistrel', { id, eventToken, expectedRevision }),
    finish: (recordingId: string, eventToken: string) =>
      send<VistrelRecording>('finishVistrelRecording', { recordingId, eventToken }),
    playback: (recordingId: string, eventToken: string) =>
      send<VistrelPlaybackGrant>('createVistrelPlayback', { recordingId, eventToken }),
  };
}

export type VistrelClient = ReturnType<typeof createVistrelClient>;

/**
 * The default token function runs for each request, so this shared client uses the session's
 * current token rather than one from when the module was loaded.
 */
export const vistrelClient = createVistrelClient();

/** Throws if the service returns the same cursor again, because the paging would never end. */
export async function* pagesOf<Page extends { nextCursor?: string | null }>(
  read: (cursor?: string) => Promise<Page>,
): AsyncGenerator<Page> {
  const seen = new Set<string>();
  let cursor: string | undefined;
  for (;;) {
    // The next page is requested only when the consumer asks for it, so leaving the loop early
    // saves the remaining requests.
    const page = await read(cursor);
    yield page;
    if (!page.nextCursor) return;
    // The page has already been yielded at this point. With the cursors a, b, a, the consumer
    // receives three pages before the error.
    if (seen.has(page.nextCursor)) throw new Error('VISTREL_UNAVAILABLE');
    cursor = page.nextCursor;
    seen.add(cursor);
  }
}
