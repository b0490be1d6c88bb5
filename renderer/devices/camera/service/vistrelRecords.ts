/** What the camera service answers. Times are ISO texts with their zone; but for its id, a record may lack anything. */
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
    /** From then on playback is refused. */
    archiveExpiresAt: string;
    recordedSeconds: number;
    /** Recorded, but not yet uploaded. */
    pendingSeconds: number;
    lastStatusAt: string;
    playbackAvailable: boolean;
  }>;

export type VistrelCamera = { id: string } & Answered<{
  name: string;
  /** Goes back with a change, which is refused when the camera has changed meanwhile. */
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

/** The newest recording first. */
export type VistrelRecordingPage = Answered<{ items: VistrelRecording[]; nextCursor: string }>;

export interface VistrelPlaybackGrant {
  recordingId: string;
  baseUrl: string;
  token: string;
  expiresAt: string;
  serverTime: string;
}

/** Each id once: at the place where it came first, with the record that came last. */
export function uniqueById<Row extends { id: string }>(rows: readonly Row[]): Row[] {
  return [...new Map(rows.map((row) => [row.id, row])).values()];
}
