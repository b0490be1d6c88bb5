/*
 * Hands out short-lived grants for recordings and serves their footage over HTTP to whoever
 * presents one. `grant` signs a token whose subject is the recording's id, and `route` checks that
 * token on each request before it passes the recording to `serve`. The segments are read from the
 * database for each request, so a player that polls a playlist during filming sees it grow.
 */
import { jwtVerify, SignJWT } from 'jose';
import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import type { Cloud } from '../cloudService';
import { sendJson, type Exchange, type Route } from '../server/http';
import { playlistOf, seekIn, timelineOf, windowPlaylistOf } from './footageIndex';
import { isExpired, type Recording, type Recordings } from './recordings';

const GRANT_SECONDS = 300;
/** Identifies playback tokens among all tokens that the stand-in signs. */
const AUDIENCE = 'playback';
const PLAYLIST_TYPE = 'application/vnd.apple.mpegurl';

/**
 * `no-store` matters while a recording is open: a cached playlist or timeline would hide the
 * segments that have arrived since.
 */
function send(response: ServerResponse, type: string, content: string | Buffer): void {
  response.writeHead(200, { 'Content-Type': type, 'Cache-Control': 'no-store' }).end(content);
}

export class PlaybackHost {
  constructor(
    private readonly cloud: Pick<Cloud, 'keys' | 'settings'>,
    private readonly recordings: Recordings,
  ) {}

  async grant(recordingId: string) {
    // Whole seconds, as in the token's expiry claim. Both times in the answer derive from this
    // value, so they lie exactly 300 seconds apart, and a client whose clock is wrong can still
    // work out how long the grant lasts.
    const now = Math.floor(Date.now() / 1000);
    const token = await new SignJWT()
      .setProtectedHeader({ alg: 'RS256' })
      .setAudience(AUDIENCE)
      .setSubject(recordingId)
      .setExpirationTime(now + GRANT_SECONDS)
      .sign(this.cloud.keys.signingKey);
    return {
      recordingId,
      token,
      baseUrl: `${this.cloud.settings.cloudUrl}/playback/${recordingId}/`,
      serverTime: new Date(1000 * now).toISOString(),
      expiresAt: new Date(1000 * (now + GRANT_SECONDS)).toISOString(),
    };
  }

  readonly route: Route = async (exchange) => {
    const { request, response, url, rest } = exchange;
    // `rec_1/window-0.m3u8` gives the id `rec_1` and the file `window-0.m3u8`. Without a slash,
    // the file is empty and the request ends with 404 in `serve`.
    const [id, file = ''] = rest.split('/');
    const token = request.headers.authorization?.replace(/^Bearer /, '') ?? url.searchParams.get('token');
    const granted = await this.grantedId(token ?? '');
    if (!granted) return sendJson(response, 401, { message: 'The grant is missing or has run out.' });
    // Compared before the lookup, so a grant for one recording does not tell whether another one
    // exists.
    if (granted !== id) return sendJson(response, 403, { message: 'The grant is for another recording.' });
    const recording = this.recordings.find(id);
    // A recording can expire or be removed while a grant for it is still valid.
    if (!recording || isExpired(recording))
      return sendJson(response, 410, { message: 'The recording is gone.' });
    return this.serve(recording, file, exchange);
  };

  /**
   * `jwtVerify` rejects for a wrong signature, audience or algorithm and for a token that has run
   * out. All of these become `undefined`, which `route` answers with 401.
   */
  private async grantedId(token: string): Promise<string | undefined> {
    try {
      const options = { audience: AUDIENCE, algorithms: ['RS256'] };
      return (await jwtVerify(token, this.cloud.keys.publicKey, options)).payload.sub;
    } catch {
      return undefined;
    }
  }

  private async serve(recording: Recording, file: string, { response, url }: Exchange): Promise<void> {
    const segments = this.recordings.segmentsOf(recording.id);
    const isFinalized = recording.closed_at !== null;
    if (file === 'timeline.json') return sendJson(response, 200, timelineOf(recording, segments));
    if (file === 'seek.json') {
      const utcMs = Date.parse(url.searchParams.get('utc') ?? '');
      // `seekIn` must not receive NaN: its comparisons would all be false, and it would answer
      // `after` or `pending` as if the time were later than the footage.
      if (Number.isNaN(utcMs)) return sendJson(response, 400, { message: 'The time cannot be read.' });
      return sendJson(response, 200, seekIn(segments, utcMs, isFinalized));
    }

    // A browser's own player sends no headers, so the URLs of the segments must include the token.
    const token = url.searchParams.get('token');
    const query = token ? `?${new URLSearchParams({ token })}` : '';
    if (file === 'index.m3u8') return send(response, PLAYLIST_TYPE, playlistOf(segments, isFinalized, query));
    // For `window-12.m3u8`, this is 12, which must be the first segment of a run. Other names give
    // NaN, which equals no segment number, so the playlist is null and the search goes on with the
    // segments.
    const first = Number(/^window-(\d+)\.m3u8$/.exec(file)?.[1] ?? NaN);
    const window = windowPlaylistOf(segments, first, isFinalized, query);
    if (window) return send(response, PLAYLIST_TYPE, window);

    // The requested name is only compared. The path on disk is built from the number of the
    // segment found.
    const segment = segments.find(({ number }) => file === `${number}.ts`);
    if (!segment) return sendJson(response, 404, { message: 'The recording has no such file.' });
    send(response, 'video/mp2t', await readFile(this.recordings.fileOf(recording.id, segment.number)));
  }
}
