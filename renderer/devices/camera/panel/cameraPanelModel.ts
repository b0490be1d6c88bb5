import type { PlaybackSnapshot } from '../playback/playbackSource';
import { pagesOf } from '../service/vistrelClient';
import { RETENTION_ENDED } from '../service/vistrelErrors';
import type { VistrelCamera, VistrelRecording, VistrelRecordingPage } from '../service/vistrelRecords';

/** The time and checkpoint of a passing. */
export interface FootageMoment {
  utcMs: number;
  checkpointToken: string;
}

export interface RecordingHistory {
  items: VistrelRecording[];
  nextCursor?: string | null;
  /** True if older pages have been loaded. */
  expanded?: boolean;
}

/** The state of a camera's panel. It is kept while another camera is watched or the dock is closed. */
export interface CameraSession {
  snapshots: Record<string, PlaybackSnapshot>;
  history?: RecordingHistory;
  selectedId?: string;
  /** The moment that the operator wants to see, until its recording is found. */
  moment?: FootageMoment;
}

/** Merges the lists. If an id occurs more than once, the first record is kept, so pass the newest list first. */
export function joinRecordings(
  ...lists: (readonly VistrelRecording[] | null | undefined)[]
): VistrelRecording[] {
  const all = lists.flatMap((list) => list ?? []);
  return all.filter(({ id }, index) => all.findIndex((other) => other.id === id) === index);
}

/** Replaces the newest recordings of the history. The selected recording is always kept. */
export function withFirstPage(
  current: RecordingHistory | undefined,
  page: VistrelRecordingPage,
  selectedId: string | undefined,
): RecordingHistory {
  if (current?.expanded) return { ...current, items: joinRecordings(page.items, current.items) };
  const selected = current?.items.filter(({ id }) => id === selectedId);
  return { items: joinRecordings(page.items, selected), nextCursor: page.nextCursor };
}

export function withOlderPage(current: RecordingHistory, page: VistrelRecordingPage): RecordingHistory {
  return { items: joinRecordings(current.items, page.items), nextCursor: page.nextCursor, expanded: true };
}

/** Finds the recording of a passing. A recording without an end is still running and may receive the footage later. */
export async function findRecordingAt(
  { utcMs, checkpointToken }: FootageMoment,
  readPage: (cursor?: string) => Promise<VistrelRecordingPage>,
): Promise<VistrelRecording | undefined> {
  for await (const { items } of pagesOf(readPage)) {
    const found = items?.find(
      (recording) =>
        recording.checkpointToken === checkpointToken &&
        Date.parse(recording.startedAt ?? '') <= utcMs &&
        (!recording.endedAt || utcMs < Date.parse(recording.endedAt)),
    );
    if (found) return found;
  }
  return undefined;
}

const isExpired = (recording: VistrelRecording | undefined, now: number) =>
  Date.parse(recording?.archiveExpiresAt ?? '') <= now;

export function isPlayable(recording: VistrelRecording, now: number): boolean {
  return Boolean(recording.playbackAvailable) && !isExpired(recording, now);
}

/** Returns the text that is shown instead of the player. */
export function whyNoVideo(
  camera: VistrelCamera,
  selected: VistrelRecording | undefined,
  now: number,
): string {
  if (isExpired(selected, now)) return RETENTION_ENDED;
  if (camera.activeRecording) return 'Waiting for stored video. Keep the phone connected.';
  return 'Pair the phone and start recording in Cloud, or select a saved recording.';
}
