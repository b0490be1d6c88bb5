/*
 * Offers the GraphQL operations and HTTP routes for cameras, their recordings and playback.
 * Resolvers first narrow the request to the cameras of the caller's company, then check the event,
 * and only then read or change anything. The upload routes, the resolvers and the playback host
 * share one `Recordings` object, so an uploaded segment shows up in later queries. Deleting an
 * event also removes its recordings here.
 */
import { GraphQLError } from 'graphql';
import { clamp } from '../../renderer/domain/rules/clamp';
import type { Cloud, CloudService } from '../cloudService';
import type { CloudContext } from '../accounts/cloudContext';
import { redirect, type Route } from '../server/http';
import { Cameras, type Assignment, type Camera } from './cameras';
import { createCameraUploads } from './cameraUploads';
import { PlaybackHost } from './playbackHost';
import { expiryOf, isExpired, Recordings, type Recording } from './recordings';

const MAX_PAGE_SIZE = 100;
const MAX_TOKEN_LENGTH = 100;
/** A camera that has uploaded nothing for this long may have stopped recording. */
const SILENCE_MS = 60_000;
/** In this stand-in, every account owns its company, so nobody needs an approval. */
const RIGHTS = { canManage: true, access: { authorized: true, status: 'APPROVED' } };

type Paging = { cursor?: string | null; limit: number };
type CameraInEvent = { id: string; eventToken: string };
type RecordingInEvent = { recordingId: string; eventToken: string };
type Change = CameraInEvent & { expectedRevision: number };

/**
 * `refusal('NOT_FOUND')` carries the message VISTREL_NOT_FOUND.
 */
const refusal = (code: string) => new GraphQLError(`VISTREL_${code}`);
const timeText = (millis: number | null) => (millis === null ? null : new Date(millis).toISOString());

/** A cursor is the id of the last record on the previous page. */
function pageOf<Row extends { id: string }, Item>(
  rows: Row[],
  { cursor, limit }: Paging,
  describe: (row: Row) => Item,
) {
  // A missing or unknown cursor gives -1 + 1 = 0, which is the first page. A cursor at index 4
  // starts the page at index 5.
  const from = rows.findIndex(({ id }) => id === cursor) + 1;
  const page = rows.slice(from, from + clamp(limit, 1, MAX_PAGE_SIZE));
  // With 250 rows and a limit of 100, the third page starts at 200 and holds 50 items. As 200 + 50
  // is not below 250, there is no next cursor. The limit is at least 1, so a page with rows after
  // it has a last item.
  return { items: page.map(describe), nextCursor: from + page.length < rows.length ? page.at(-1)!.id : null };
}

/**
 * The order of the checks decides: expiry wins over everything else, and silence counts only for a
 * recording that is still open.
 */
function phaseOf(recording: Recording, hasFootage: boolean): string {
  if (isExpired(recording)) return 'EXPIRED';
  if (recording.closed_at !== null) return hasFootage ? 'FINALIZED' : 'FAILED';
  if (Date.now() - recording.heard_at > SILENCE_MS) return 'UNCERTAIN';
  return hasFootage ? 'RECORDING' : 'PREPARING';
}

export function createCamerasService(cloud: Cloud): CloudService {
  const cameras = new Cameras(cloud);
  const recordings = new Recordings(cloud);
  const host = new PlaybackHost(cloud, recordings);

  // Without segments, the opening and closing times stand in for the times of the footage.
  // `endedAt` is null exactly while the recording is open, and `describeCamera` relies on that to
  // find the active one.
  function describeRecording(recording: Recording) {
    const { count, seconds, start, end } = recordings.totalsOf(recording.id);
    return {
      id: recording.id,
      eventToken: recording.event_token,
      checkpointToken: recording.checkpoint_token,
      phase: phaseOf(recording, count > 0),
      startedAt: timeText(start ?? recording.opened_at),
      endedAt: recording.closed_at === null ? null : timeText(end ?? recording.closed_at),
      archiveExpiresAt: timeText(expiryOf(recording)),
      recordedSeconds: seconds,
      // Cameras report only finished segments, which are stored immediately.
      pendingSeconds: 0,
      pendingBytes: 0,
      lastStatusAt: timeText(recording.heard_at),
      playbackAvailable: count > 0 && !isExpired(recording),
    };
  }

  // An unassigned camera passes undefined as the event, which matches no recording.
  const recordingsIn = (eventToken: string | undefined, camera: Camera) =>
    recordings.ofCamera(camera.device_token).filter(({ event_token }) => event_token === eventToken);

  // Also removes a recording that is still running, which would block its camera for other events.
  cloud.eventLifecycle.on('deleted', (eventToken, company) => {
    // Goes through the company's cameras whatever their current assignment, so it also finds
    // recordings of cameras that have since moved to another event.
    const filmed = cameras.ofCompany(company).flatMap((camera) => recordingsIn(eventToken, camera));
    for (const { id } of filmed) recordings.remove(id);
  });

  function describeCamera(camera: Camera) {
    // Only recordings of the currently assigned event count here. The first available one supplies
    // `latestRecordingAt`, so `ofCamera` must list the newest first.
    const all = recordingsIn(camera.assignment?.eventToken, camera).map(describeRecording);
    const available = all.filter((recording) => recording.playbackAvailable);
    return {
      ...camera,
      ...RIGHTS,
      captureEnabled: true,
      activeRecording: all.find((recording) => recording.endedAt === null),
      recordingSummary: { availableCount: available.length, latestRecordingAt: available[0]?.startedAt },
    };
  }

  function ownCameras({ company }: CloudContext): Camera[] {
    if (!company) throw refusal('SIGN_IN_REQUIRED');
    return cameras.ofCompany(company);
  }

  function ownCamera(id: string, context: CloudContext): Camera {
    // Searches only the caller's cameras, so another company's camera gives the same NOT_FOUND as
    // an unknown id.
    const camera = ownCameras(context).find((own) => own.id === id);
    if (!camera) throw refusal('NOT_FOUND');
    return camera;
  }

  function assignedCamera({ id, eventToken }: CameraInEvent, context: CloudContext): Camera {
    const camera = ownCamera(id, context);
    if (camera.assignment?.eventToken !== eventToken) throw refusal('NOT_ASSIGNED');
    return camera;
  }

  function ownRecording({ recordingId, eventToken }: RecordingInEvent, context: CloudContext): Recording {
    const recording = recordings.find(recordingId);
    // A recording has no company of its own in this check. It belongs to the caller if one of the
    // caller's cameras made it. An unknown recording has no device token and matches no camera.
    const isOwn = ownCameras(context).some((camera) => camera.device_token === recording?.device_token);
    if (!isOwn || recording?.event_token !== eventToken) throw refusal('RECORDING_NOT_FOUND');
    return recording;
  }

  function reassign(change: Change, assignment: Assignment | null, context: CloudContext) {
    const camera = ownCamera(change.id, context);
    // Prevents one change from silently overwriting another. If two users both read revision 3,
    // the first change stores 4, and the second, which still expects 3, is refused.
    if (camera.revision !== change.expectedRevision) throw refusal('REVISION_CONFLICT');
    if (!camera.assignment && !assignment) throw refusal('NOT_ASSIGNED');
    // `change.eventToken` must name the event that the camera is in now. The checkpoint can
    // therefore change within an event, but a move to another event needs `unassignVistrel` first.
    if (camera.assignment && camera.assignment.eventToken !== change.eventToken)
      throw refusal('ASSIGNED_ELSEWHERE');
    // A running recording was opened for the current event and checkpoint, so it must be finished
    // before these change.
    if (recordings.activeOf(camera.device_token)) throw refusal('RECORDING_BUSY');
    cameras.assign(camera, assignment);
    // Read again, because `camera` still holds the old revision and assignment.
    return describeCamera(ownCamera(change.id, context));
  }

  const Query = {
    vistrels(_: unknown, args: Paging & { eventToken?: string | null }, context: CloudContext) {
      // Without an event, the list contains the company's unassigned cameras too.
      const listed = ownCameras(context).filter(
        ({ assignment }) => !args.eventToken || assignment?.eventToken === args.eventToken,
      );
      return { ...pageOf(listed, args, describeCamera), ...RIGHTS };
    },

    vistrel: (_: unknown, args: CameraInEvent, context: CloudContext) =>
      describeCamera(assignedCamera(args, context)),

    // Uses `ownCamera` and not `assignedCamera`, so an event's recordings stay listed after the
    // camera has left it.
    vistrelRecordings: (
      _: unknown,
      args: Paging & { cameraId: string; eventToken: string },
      context: CloudContext,
    ) => pageOf(recordingsIn(args.eventToken, ownCamera(args.cameraId, context)), args, describeRecording),
  };

  const Mutation = {
    assignVistrel(_: unknown, args: Change & Assignment, context: CloudContext) {
      // Checks only that a token has 1 to 100 characters. It does not look the token up.
      const isToken = (text: string) => text !== '' && text.length <= MAX_TOKEN_LENGTH;
      if (!isToken(args.eventToken)) throw refusal('EVENT_NOT_FOUND');
      if (!isToken(args.checkpointToken)) throw refusal('CHECKPOINT_NOT_FOUND');
      // The same arguments serve as the change and as the new assignment.
      return reassign(args, args, context);
    },

    unassignVistrel: (_: unknown, args: Change, context: CloudContext) => reassign(args, null, context),

    finishVistrelRecording(_: unknown, args: RecordingInEvent, context: CloudContext) {
      recordings.close(ownRecording(args, context).id);
      // Fetched a second time, so that the answer includes the closing time.
      return describeRecording(ownRecording(args, context));
    },

    createVistrelPlayback(_: unknown, args: RecordingInEvent, context: CloudContext) {
      const recording = ownRecording(args, context);
      // Tested before the footage, so an expired recording reports PLAYBACK_EXPIRED even if it is
      // empty. A recording that is still running can be played once it has a segment.
      if (isExpired(recording)) throw refusal('PLAYBACK_EXPIRED');
      if (recordings.totalsOf(recording.id).count === 0) throw refusal('PLAYBACK_NOT_READY');
      return host.grant(recording.id);
    },
  };

  const toDevicesPage: Route = ({ response }) => redirect(response, '/account/devices');
  return {
    routes: {
      ...createCameraUploads(cameras, recordings),
      'GET /playback/*': host.route,
      'GET /devices': toDevicesPage,
      'GET /vistrels/*': toDevicesPage,
    },
    resolvers: { Query, Mutation },
  };
}
