/**
 * Fields in the responses of the camera service. Times are ISO texts with a zone. Any field except the id may be
 * missing.
 */
type Answered<Fields> = { [Name in keyof Fields]?: Fields[Name] | null };

export type VistrelAssignment = Answered<{
  eventToken: string;
  eventName: string;
  checkpointToken: string;
  checkpointName: string;
}>;

export type VistrelRecording = { id: string } & VistrelAssignment &
  Answered<{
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

export type VistrelCamera = { id: string } & Answered<{
  name: string;
  /** Sent with each change, which is refused if the camera has changed in the meantime. */
  revision: number;
  canManage: boolean;
  captureEnabled: boolean;
  assignment: VistrelAssignment;
  activeRecording: VistrelRecording;
  recordingSummary: Answered<{ availableCount: number; latestRecordingAt: string }>;
}>;

export type VistrelCameraPage = Answered<{
  items: VistrelCamera[];
  nextCursor: string;
  access: Answered<{ authorized: boolean; status: string }>;
}>;

/** The newest recording is first. */
export type VistrelRecordingPage = Answered<{ items: VistrelRecording[]; nextCursor: string }>;

export interface VistrelPlaybackGrant {
  recordingId: string;
  baseUrl: string;
  token: string;
  expiresAt: string;
  serverTime: string;
}

/** Removes duplicate ids. The first row decides the position, the last row provides the data. */
export function uniqueById<Row extends { id: string }>(rows: readonly Row[]): Row[] {
  return [...new Map(rows.map((row) => [row.id, row])).values()];
}
