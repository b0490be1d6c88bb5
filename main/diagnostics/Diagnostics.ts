/*
 * Keeps a JSON state file for the running session and appends incidents to line-based logs beside
 * it. startDiagnosticsSession has to run first: it sets the folder, reads the state that the last
 * run left behind, then overwrites it with a new session marked as not cleanly shut down. Later
 * calls change that one session object in memory and write it out again whole. endSessionCleanly
 * sets the mark that the next start looks for, so a run that dies earlier is noticed then. An
 * empty directory turns off the state and incident files, while the session and its ids go on in
 * memory.
 */
import { randomUUID } from 'node:crypto';
import { appendFileSync, existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { arch, platform, release } from 'node:os';
import { join } from 'node:path';
import type { DiagnosticsInfo } from '../bridge/records';
import { BUILD_ID, COMPANY_NAME, PRODUCT_NAME } from '../buildValues';
import type { DesktopShell } from '../shell/DesktopShell';
import { MAX_DIAGNOSTIC_FILE_BYTES, rotateDiagnosticFile } from './diagnosticFiles';
import { MainLog } from './mainLog';
import { pruneAutomaticReports } from './pruneReports';
import { sanitizeDiagnosticDetails } from './sanitizeDiagnostics';

export interface IncidentRecord {
  incidentId: string;
  sessionId: string;
  kind: string;
  at: string;
  details: Record<string, unknown>;
}

export interface DiagnosticSession {
  sessionId: string;
  appVersion: string;
  buildId: string;
  startedAt: string;
  updatedAt: string;
  cleanShutdown: boolean;
  platform: string;
  release: string;
  arch: string;
  context: Record<string, unknown>;
  latestIncidentId?: string;
  endedAt?: string;
}

const MAX_KIND_LENGTH = 120;
const CONTEXT_WRITE_DELAY_MS = 1_000;

/**
 * Joins the prefix, the current time in base 36 and random hex digits with hyphens. The random
 * part is what separates ids made in the same millisecond.
 */
function newId(prefix: string, randomDigits: number): string {
  const time = Date.now().toString(36).toUpperCase();
  return `${prefix}-${time}-${randomUUID().replaceAll('-', '').slice(0, randomDigits).toUpperCase()}`;
}

/**
 * Records this session and its incidents in local files. Nothing is sent anywhere. A failing disk never stops the
 * application.
 */
export class Diagnostics {
  readonly log = new MainLog();
  /** Empty while the diagnostics folder is unavailable. */
  directory = '';
  reportsDirectory = '';
  /** Null if the previous session ended cleanly. */
  previousAbnormalSession: DiagnosticSession | null = null;

  /**
   * Null until startDiagnosticsSession runs. Until then incidents carry unknown-session and
   * context patches are dropped.
   */
  private session: DiagnosticSession | null = null;
  /**
   * Not null while a delayed context write is pending.
   */
  private contextTimer: NodeJS.Timeout | null = null;

  constructor(
    private readonly shell: DesktopShell,
    private readonly userData: string,
  ) {}

  get sessionId(): string | null {
    return this.session?.sessionId ?? null;
  }

  startDiagnosticsSession(): void {
    this.directory = join(this.userData, 'diagnostics');
    this.reportsDirectory = join(this.directory, 'reports');
    try {
      mkdirSync(this.reportsDirectory, { recursive: true });
      pruneAutomaticReports(this.reportsDirectory, this.log);
      this.log.writeTo(this.file('main.log'));
      // Has to come before persistSessionState below, which replaces the same file.
      this.previousAbnormalSession = this.readPreviousSession();
    } catch (error) {
      this.log.error('[diagnostics] local diagnostic storage unavailable', error);
      // With the paths cleared, file() returns an empty string, which the writing methods take as
      // the sign to skip the disk.
      this.directory = '';
      this.reportsDirectory = '';
      this.previousAbnormalSession = null;
    }

    const now = new Date().toISOString();
    const { appVersion } = this.shell.facts;
    const session: DiagnosticSession = {
      sessionId: newId('SES', 8),
      appVersion,
      buildId: BUILD_ID,
      startedAt: now,
      updatedAt: now,
      cleanShutdown: false,
      platform: platform(),
      release: release(),
      arch: arch(),
      context: {},
    };
    // Set before the calls below, because persistSessionState and recordIncident read the session
    // from this field. The first write already stores cleanShutdown as false, so even a crash
    // during startup leaves a trace.
    this.session = session;
    this.persistSessionState();
    this.startCrashReporter(session);

    const { sessionId, buildId } = session;
    this.log.info('[diagnostics] session started', {
      sessionId,
      appVersion,
      buildId,
      platform: platform(),
      arch: arch(),
    });
    // Recorded under the new session, whose latestIncidentId it becomes.
    if (this.previousAbnormalSession) {
      this.recordIncident('previous-session-ended-unexpectedly', {
        previousSession: this.previousAbnormalSession,
      });
    }
  }

  /** Writes the incident to disk immediately. Never throws. */
  recordIncident(kind: string, details: unknown = {}): IncidentRecord {
    // Kind and details are limited before anything is written: a kind of 200 characters is cut to
    // 120, and a bigint, on which JSON.stringify would throw, is already text when appendToLogs
    // runs.
    const record: IncidentRecord = {
      incidentId: newId('INC', 6),
      sessionId: this.session?.sessionId ?? 'unknown-session',
      kind: String(kind || 'unknown').slice(0, MAX_KIND_LENGTH),
      at: new Date().toISOString(),
      details: sanitizeDiagnosticDetails(details),
    };
    this.appendToLogs(record);
    this.log.error('[diagnostics] incident', record);
    if (this.session) {
      this.session.latestIncidentId = record.incidentId;
      this.persistSessionState();
    }
    return record;
  }

  /** Replaces whole sections of the context, and writes them to disk within a second. */
  mergeSessionContext(patch: Record<string, unknown>): void {
    if (!this.session) return;
    // Object.assign works on top-level keys: a patch with renderer leaves the other sections
    // alone, but the old fields inside renderer are gone.
    Object.assign(this.session.context, sanitizeDiagnosticDetails(patch));
    // A pending timer is kept, not restarted, so steady patches can't postpone the write. Patches
    // at 0, 300 and 900 ms share one write at 1,000 ms. A timer with unref doesn't keep the
    // process alive.
    this.contextTimer ??= setTimeout(() => {
      this.contextTimer = null;
      this.persistSessionState();
    }, CONTEXT_WRITE_DELAY_MS).unref();
  }

  endSessionCleanly(): void {
    // A repeated call changes nothing, so endedAt keeps the time of the first one.
    if (!this.session || this.session.cleanShutdown) return;
    // The write below stores the whole session, context included, which makes the delayed write
    // needless.
    if (this.contextTimer) clearTimeout(this.contextTimer);
    this.contextTimer = null;
    this.session.cleanShutdown = true;
    this.session.endedAt = new Date().toISOString();
    this.persistSessionState();
    this.log.info('[diagnostics] session ended cleanly', { sessionId: this.session.sessionId });
  }

  currentDiagnosticsInfo(): DiagnosticsInfo {
    return {
      directory: this.directory,
      reportsDirectory: this.reportsDirectory,
      sessionId: this.sessionId,
      buildId: BUILD_ID,
      crashDumpsDirectory: this.shell.folders.crashDumps,
    };
  }

  currentSession(): DiagnosticSession | null {
    return this.session;
  }

  /** Returns an empty string while the folder is unavailable. */
  file(name: 'main.log' | 'backend.log' | 'renderer.log' | 'incidents.jsonl' | 'session-state.json'): string {
    return this.directory && join(this.directory, name);
  }

  private appendToLogs(record: IncidentRecord): void {
    if (!this.directory) return;
    const line = `${JSON.stringify(record)}\n`;
    // Incidents from the page go to both files. Either the kind or the process field that
    // PageIntake adds can mark them.
    const isFromPage =
      record.kind.startsWith('renderer') ||
      record.kind === 'page-bridge-script-error' ||
      record.details.process === 'renderer';
    try {
      this.appendLine(this.file('incidents.jsonl'), line);
      if (isFromPage) this.appendLine(this.file('renderer.log'), line);
    } catch (error) {
      this.log.error('[diagnostics] failed to append incident', error);
    }
  }

  /**
   * Rotation has its own catch, so that a failed rename still lets the line be appended to the
   * old, oversized file. A failed append is left to the caller.
   */
  private appendLine(path: string, line: string): void {
    try {
      rotateDiagnosticFile(path, MAX_DIAGNOSTIC_FILE_BYTES);
    } catch (error) {
      this.log.error('[diagnostics] failed to rotate diagnostic file', error);
    }
    appendFileSync(path, line);
  }

  private persistSessionState(): void {
    const path = this.file('session-state.json');
    if (!this.session || !path) return;
    this.session.updatedAt = new Date().toISOString();
    try {
      // The rename swaps in a finished file. A crash halfway through writing damages the .tmp file
      // and leaves the last complete state readable for the next start.
      writeFileSync(`${path}.tmp`, JSON.stringify(this.session, null, 2));
      renameSync(`${path}.tmp`, path);
    } catch (error) {
      this.log.error('[diagnostics] failed to persist session state', error);
    }
  }

  private readPreviousSession(): DiagnosticSession | null {
    const path = this.file('session-state.json');
    if (!existsSync(path)) return null;
    // Caught here and not in startDiagnosticsSession, where a damaged state file would make the
    // whole folder count as unavailable.
    try {
      const previous = JSON.parse(readFileSync(path, 'utf8')) as DiagnosticSession | null;
      // Only an explicit false counts as a crash. A file holding null or an object without the
      // field gives null.
      return previous?.cleanShutdown === false ? previous : null;
    } catch (error) {
      this.log.error('[diagnostics] failed to read previous session state', error);
      return null;
    }
  }

  /**
   * Passes the session's ids along as extra data, so that a crash can be matched with the session.
   * A failure is logged and the start goes on.
   */
  private startCrashReporter({ sessionId, appVersion, buildId }: DiagnosticSession): void {
    try {
      this.shell.startCrashReporter({
        productName: PRODUCT_NAME,
        companyName: COMPANY_NAME,
        extra: { sessionId, appVersion, buildId },
      });
    } catch (error) {
      this.log.error('[diagnostics] failed to start the crash reporter', error);
    }
  }
}
