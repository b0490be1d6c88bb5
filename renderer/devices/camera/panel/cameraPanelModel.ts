import type { PlaybackSnapshot } from '../playback/playbackSource';
import { pagesOf } from '../service/vistrelClient';
import { RETENTION_ENDED } from '../service/vistrelErrors';
import type { VistrelCamera, VistrelRecording, VistrelRecordingPage } from '../service/vistrelRecords';

export interface FootageMoment {
  utcMs: number;
  checkpointToken: string;
}

export interface RecordingHistory {
  items: VistrelRecording[];
  nextCursor?: string | null;
  /** Older pages have been loaded. */
  expanded?: boolean;
}

/** Kept when the operator watches another camera or closes the dock. */
export interface CameraSession {
  snapshots: Record<string, PlaybackSnapshot>;
  history?: RecordingHistory;
  selectedId?: string;
  /** The passing that the operator wants to see. Undefined once its recording has been found. */
  moment?: FootageMoment;
}

/** If a recording is in several lists, the first list is used, so the newest list has to come first. */
export function joinRecordings(
  ...lists: (readonly VistrelRecording[] | null | undefined)[]
): VistrelRecording[] {
  const all = lists.flatMap((list) => list ?? []);
  return all.filter(({ id }, index) => all.findIndex((other) => other.id === id) === index);
}

/** Adds the newest page of recordings. The selected recording is always kept. */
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

/** A recording that has not ended also counts, because its footage may still be uploaded. */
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

export function missingVideoText(
  camera: VistrelCamera,
  selected: VistrelRecording | undefined,
  now: number,
): string {
  if (isExpired(selected, now)) return RETENTION_ENDED;
  if (camera.activeRecording) return 'Waiting for stored video. Keep the phone connected.';
  return 'Pair the phone and start recording in Cloud, or select a saved recording.';
}
