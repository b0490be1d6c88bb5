/*
 * Provides the HTTP routes through which a camera begins a recording, adds video segments and ends
 * it. `withCamera` first finds the camera from the request and then sends whatever status and body
 * the handler returns. `begin` returns the recording id that the other two routes expect at the
 * end of their path. Segments are accepted only while that recording is the camera's active one.
 */
import { readBytes, sendJson, type Exchange, type Route } from '../server/http';
import type { Camera, Cameras } from './cameras';
import type { Recordings, Segment } from './recordings';

const MAX_SEGMENT_BYTES = 32 * 1024 * 1024;
const SEGMENT_SECONDS = { min: 0.01, max: 30 };
/** More than a day of two-second segments. */
const MAX_SEGMENTS = 50_000;
/**
 * The zone is required because `Date.parse` would read a time without one in the server's own
 * zone.
 */
const TIME_WITH_ZONE = /^2\d{3}-\d\d-\d\dT[\d:.]+(Z|[+-]\d\d:\d\d)$/;
/** The first byte of every packet in an MPEG transport stream. */
const SYNC_BYTE = 0x47;

type Answer = [status: number, body: object];
const refusal = (status: number, message: string): Answer => [status, { message }];

/**
 * Returns null for unusable input. A missing length becomes 0 and falls below the minimum, and
 * text that is no number becomes NaN, which fails both comparisons. A month 13 passes the pattern
 * but not `Date.parse`.
 */
function segmentOf(query: URLSearchParams): Omit<Segment, 'number'> | null {
  const time = query.get('start') ?? '';
  const start = TIME_WITH_ZONE.test(time) ? Date.parse(time) : NaN;
  const seconds = Number(query.get('seconds'));
  const isUsable = !Number.isNaN(start) && seconds >= SEGMENT_SECONDS.min && seconds <= SEGMENT_SECONDS.max;
  return isUsable ? { start, seconds, is_cut: query.has('discontinuity') ? 1 : 0 } : null;
}

/** The camera sends its key with every request. */
export function createCameraUploads(cameras: Cameras, recordings: Recordings): Record<string, Route> {
  function withCamera(answer: (camera: Camera, exchange: Exchange) => Answer | Promise<Answer>): Route {
    return async (exchange) => {
      const camera = cameras.ofRequest(exchange.request);
      const [status, body] = camera
        ? await answer(camera, exchange)
        : refusal(401, 'No camera has this key.');
      sendJson(exchange.response, status, body);
    };
  }

  /** A camera that restarts continues its unfinished recording. */
  function begin({ device_token, assignment }: Camera): Answer {
    if (!assignment) return refusal(409, 'The camera is assigned to no checkpoint.');
    return [200, { id: recordings.activeOf(device_token)?.id ?? recordings.open(device_token, assignment) }];
  }

  async function addSegment({ device_token }: Camera, { request, url, rest: id }: Exchange): Promise<Answer> {
    const video = await readBytes(request, MAX_SEGMENT_BYTES);
    // Checked after the body has arrived, because the recording can end during a slow upload.
    // Nothing below awaits, so two uploads cannot take the same segment number.
    if (recordings.activeOf(device_token)?.id !== id) return refusal(409, 'The recording has been ended.');
    const segment = segmentOf(url.searchParams);
    if (!segment)
      return refusal(400, 'A segment needs its start, with a zone, and a length of up to 30 seconds.');
    // An empty body has no first byte and is refused here too.
    if (video[0] !== SYNC_BYTE) return refusal(400, 'A segment must be an MPEG transport stream.');

    const stored = recordings.segmentsOf(id);
    // The camera sends a segment again if it did not get the first response.
    if (stored.some(({ start }) => start === segment.start)) return [200, { id }];
    // Follows the check for repeats, so a segment that is sent again is still confirmed when the
    // recording is full.
    if (stored.length >= MAX_SEGMENTS) return refusal(409, 'The recording is full.');
    recordings.addSegment(id, { ...segment, number: stored.length }, video);
    return [200, { id }];
  }

  function end({ device_token }: Camera, { rest: id }: Exchange): Answer {
    // An unknown id and another camera's recording get the same answer.
    if (recordings.find(id)?.device_token !== device_token)
      return refusal(404, 'There is no such recording.');
    recordings.close(id);
    return [200, { id }];
  }

  return {
    'POST /cameras/begin': withCamera(begin),
    'POST /cameras/segment/*': withCamera(addSegment),
    'POST /cameras/end/*': withCamera(end),
  };
}
