/*
 * Reads the segments of a local HLS playlist and uploads them through the cloud's camera requests.
 * `beginRecording` obtains the recording's id first; the functions it returns share that id and
 * the camera's key. The pace of the uploads is left to the caller.
 */
import { readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';

export interface PlaylistSegment {
  file: string;
  seconds: number;
  isCut: boolean;
}

export function readPlaylist(path: string): PlaylistSegment[] {
  const segments: PlaylistSegment[] = [];
  let next = { seconds: 0, isCut: false };
  // The pattern also removes blank lines and the carriage returns of Windows line endings.
  for (const line of readFileSync(path, 'utf8').split(/\s*\n\s*/)) {
    if (line === '#EXT-X-DISCONTINUITY') next.isCut = true;
    else if (line.startsWith('#EXTINF:')) next.seconds = parseFloat(line.slice('#EXTINF:'.length));
    else if (line && !line.startsWith('#') && next.seconds > 0) {
      // A file name counts only after an `#EXTINF` with a positive duration. Its path is relative
      // to the playlist, not to the working directory.
      segments.push({ ...next, file: resolve(dirname(path), line) });
      // Duration and cut apply to one segment only.
      next = { seconds: 0, isCut: false };
    }
  }
  if (segments.length === 0) throw new Error(`${path} names no segments.`);
  return segments;
}

export async function beginRecording(cloudUrl: string, key: string) {
  async function post(path: string, body?: Uint8Array<ArrayBuffer>): Promise<string> {
    const headers = { Authorization: `Bearer ${key}` };
    const response = await fetch(`${cloudUrl}/cameras/${path}`, { method: 'POST', headers, body });
    // Parsed before the status is checked, because a refusal carries its message in the same JSON.
    const { id, message } = (await response.json()) as { id: string; message?: string };
    if (!response.ok) throw new Error(message);
    return id;
  }

  const id = await post('begin');
  return {
    id,
    /** `start` is the time of the segment's first frame, in epoch milliseconds. */
    async upload({ file, seconds, isCut }: PlaylistSegment, start: number): Promise<void> {
      const query = new URLSearchParams({ start: new Date(start).toISOString(), seconds: String(seconds) });
      if (isCut) query.set('discontinuity', '');
      await post(`segment/${id}?${query}`, readFileSync(file));
    },
    end: () => post(`end/${id}`),
  };
}
