/** Times are ISO 8601 strings with a time zone. Every field except the id may be missing. */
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
    archiveExpiresAt: string;
    recordedSeconds: number;
    /** Seconds of footage that are recorded, but not uploaded yet. */
    pendingSeconds: number;
    lastStatusAt: string;
    playbackAvailable: boolean;
  }>;

export type VistrelCamera = { id: string } & ResponseFields<{
  name: string;
  /** Sent with each change. The service refuses the change if the camera has a newer revision. */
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

/** Merges rows with the same id. The merged row has the position of the first row, but the data of the last row. */
export function uniqueById<Row extends { id: string }>(rows: readonly Row[]): Row[] {
  return [...new Map(rows.map((row) => [row.id, row])).values()];
}
