import type { PlaybackSnapshot } from '../playback/playbackSource';
import { pagesOf } from '../service/vistrelClient';
import { RETENTION_ENDED } from '../service/vistrelErrors';
import type { VistrelCamera, VistrelRecording, VistrelRecordingPage } from '../service/vistrelRecords';

/** When and where a passing happened. */
export interface FootageMoment {
  utcMs: number;
  checkpointToken: string;
}

export interface RecordingHistory {
  items: VistrelRecording[];
  nextCursor?: string | null;
  /** It holds more than the first page. */
  expanded?: boolean;
}

/** What stays of a camera's panel while another camera is watched, or none. */
export interface CameraSession {
  snapshots: Record<string, PlaybackSnapshot>;
  history?: RecordingHistory;
  selectedId?: string;
  /** Asked for, and its recording not yet found. */
  moment?: FootageMoment;
}

/** Each id once, as it came first: the fresher record is put first. */
export function joinRecordings(
  ...lists: (readonly VistrelRecording[] | null | undefined)[]
): VistrelRecording[] {
  const all = lists.flatMap((list) => list ?? []);
  return all.filter(({ id }, index) => all.findIndex((other) => other.id === id) === index);
}

/** The history after its first page was read again. The selected recording never drops out. */
export function withFirstPage(
  held: RecordingHistory | undefined,
  page: VistrelRecordingPage,
  selectedId: string | undefined,
): RecordingHistory {
  if (held?.expanded) return { ...held, items: joinRecordings(page.items, held.items) };
  const selected = held?.items.filter(({ id }) => id === selectedId);
  return { items: joinRecordings(page.items, selected), nextCursor: page.nextCursor };
}

export function withOlderPage(held: RecordingHistory, page: VistrelRecordingPage): RecordingHistory {
  return { items: joinRecordings(held.items, page.items), nextCursor: page.nextCursor, expanded: true };
}

/** The recording that ran at a moment at its checkpoint. One that still runs may get the footage yet. */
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

/** What stands in the player's place. */
export function whyNoVideo(
  camera: VistrelCamera,
  selected: VistrelRecording | undefined,
  now: number,
): string {
  if (isExpired(selected, now)) return RETENTION_ENDED;
  if (camera.activeRecording) return 'Waiting for stored video. Keep the phone connected.';
  return 'Pair the phone and start recording in Cloud, or select a saved recording.';
}
