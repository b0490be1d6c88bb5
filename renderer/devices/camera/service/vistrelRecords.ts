/**
 * Fields in the responses of the camera service. Times are ISO texts with a zone. Any field except the id may be
 * missing.
 */
type ResponseFields<Fields> = { [Name in keyof Fields]?: Fields[Name] | null };

export type VistrelAssignment = ResponseFields<{
  eventToken: string;
  eventName: string;
  checkpointToken: string;
  checkpointName: string;
}>;

export type VistrelRecording = { id: string } & VistrelAssignment &
  ResponseFields<{
    phase: string;
    startedAt: string;
    endedAt: string;
    /** Playback is refused after this time. */
    archiveExpiresAt: string;
    recordedSeconds: number;
    /** Recorded, but not yet uploaded. */
    pendingSeconds: number;
    lastStatusAt: string;
    playbackAvailable: boolean;
  }>;

export type VistrelCamera = { id: string } & ResponseFields<{
  name: string;
  /** Sent with each change, which is refused if the camera has changed in the meantime. */
  revision: number;
  canManage: boolean;
  captureEnabled: boolean;
  assignment: VistrelAssignment;
  activeRecording: VistrelRecording;
  recordingSummary: ResponseFields<{ availableCount: number; latestRecordingAt: string }>;
}>;

export type VistrelCameraPage = ResponseFields<{
  items: VistrelCamera[];
  nextCursor: string;
  access: ResponseFields<{ authorized: boolean; status: string }>;
}>;

/** The newest recording is first. */
export type VistrelRecordingPage = ResponseFields<{ items: VistrelRecording[]; nextCursor: string }>;

export interface VistrelPlaybackGrant {
  recordingId: string;
  baseUrl: string;
  token: string;
  expiresAt: string;
  serverTime: string;
}

/** Removes duplicate ids. A row keeps its first position, but has the data of its last occurrence. */
export function uniqueById<Row extends { id: string }>(rows: readonly Row[]): Row[] {
  return [...new Map(rows.map((row) => [row.id, row])).values()];
}
