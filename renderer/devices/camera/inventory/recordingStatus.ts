/*
 * Turns the phase, the age of the last report and the footage awaiting upload into one label and
 * one tone. A camera's status builds on that of its active recording, but a failed refresh
 * overrides it. The labels are translation keys, so whoever displays them has to translate them.
 */
import type { VistrelRecording } from '../service/vistrelRecords';

export interface RecordingStatus {
  /** A translation key. */
  label: string;
  tone: 'neutral' | 'warning' | 'live';
}

export const TONE_COLORS = { neutral: 'default', warning: 'warning', live: 'success' } as const;

const PHASE_LABELS: Record<string, string> = {
  PREPARING: 'Preparing',
  READY: 'Ready',
  RECORDING: 'Recording',
  RECOVERING: 'Recovering',
  UNCERTAIN: 'Recorder status uncertain',
  RECOVERY_REQUIRED: 'Recording needs recovery',
  FINALIZING: 'Finishing',
  FINALIZATION_PENDING: 'Upload pending',
  FINALIZED: 'Recorded',
  FAILED: 'Interrupted',
  EXPIRED: 'Expired',
};

/**
 * In these phases, the recorder reports regularly. If there is no recent report, the status is shown as unavailable.
 */
const LIVE_RECORDING_PHASES = ['READY', 'RECORDING', 'RECOVERING', 'FINALIZING', 'FINALIZATION_PENDING'];
const MAX_REPORT_AGE_MS = 30_000;
/**
 * Lets a report be slightly in the future, in case the clocks of the recorder and this computer
 * differ.
 */
const CLOCK_TOLERANCE_MS = 5000;
const UNAVAILABLE: RecordingStatus = { label: 'Status unavailable', tone: 'warning' };

export function hasFreshReport({ lastStatusAt }: VistrelRecording, now: number): boolean {
  // A missing or unreadable time gives NaN, which fails both comparisons below, so the report does
  // not count as fresh.
  const age = now - Date.parse(lastStatusAt ?? '');
  return age <= MAX_REPORT_AGE_MS && age >= -CLOCK_TOLERANCE_MS;
}

export function getRecordingStatus(recording: VistrelRecording, now = Date.now()): RecordingStatus {
  const phase = recording.phase ?? '';
  const label = PHASE_LABELS[phase] ?? 'Unknown';
  // These phases return before the age check, so their warning stays visible even if the recorder
  // no longer reports.
  if (phase === 'UNCERTAIN' || phase === 'RECOVERY_REQUIRED') return { label, tone: 'warning' };
  if (phase === 'PREPARING') return { label, tone: 'neutral' };
  // Has to come before the upload check: an outdated report says nothing reliable about pending
  // seconds.
  if (LIVE_RECORDING_PHASES.includes(phase) && !hasFreshReport(recording, now)) return UNAVAILABLE;
  // Applies to other phases too: a FINALIZED recording with 3 s pending shows "Upload pending",
  // and so does one that is still RECORDING.
  if ((recording.pendingSeconds ?? 0) > 0 || phase === 'FINALIZATION_PENDING') {
    return { label: 'Upload pending', tone: 'warning' };
  }
  return { label, tone: phase === 'RECORDING' ? 'live' : 'neutral' };
}

/** `active` is the camera's current recording. `isStale` means that the last refresh failed. */
export function cameraStatus(active: VistrelRecording | null | undefined, isStale: boolean): RecordingStatus {
  if (isStale) return UNAVAILABLE;
  return active ? getRecordingStatus(active) : { label: 'No active recording', tone: 'neutral' };
}
