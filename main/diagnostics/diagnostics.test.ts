/*
 * Runs Diagnostics, DiagnosticReports and PageIntake together against a real temporary folder,
 * with a fake shell in place of the desktop. Each test gets new objects and a new folder, and
 * starts the session itself when it needs files on disk, because the constructor creates none.
 * Most checks read the written files back; the rate limits are tested with a clock that the test
 * moves by hand.
 */
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import { FakeShell } from '../shell/FakeShell';
import { MAX_DIAGNOSTIC_FILE_BYTES, readFileTail } from './diagnosticFiles';
import { DiagnosticReports } from './DiagnosticReports';
import { Diagnostics } from './Diagnostics';
import { PageIntake } from './pageIntake';
import { sanitizeDiagnosticDetails } from './sanitizeDiagnostics';

let root: string;
let diagnostics: Diagnostics;
let reports: DiagnosticReports;

// The reports object shares the Diagnostics instance, so it sees the folder and session of the
// test that is running.
beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'tvk-diagnostics-'));
  const shell = new FakeShell(root);
  diagnostics = new Diagnostics(shell, root);
  reports = new DiagnosticReports(shell, diagnostics);
});
afterEach(() => rmSync(root, { recursive: true }));

/**
 * Paths are relative to the diagnostics folder, which exists only after startDiagnosticsSession or
 * an explicit mkdirSync.
 */
const file = (name: string) => join(root, 'diagnostics', name);
const lines = (name: string) => readFileSync(file(name), 'utf8').trim().split('\n');

describe('recorded incidents', () => {
  it('contain no secrets', () => {
    // Used for two fields below. An object counts as seen after its first visit, so the second use
    // becomes [circular] although there is no loop.
    const inner = { a: 1 };
    // The outer object has depth 0 and deep has depth 1, which puts the value of f at depth 6, one
    // past the limit of 5.
    const deep = { b: { c: { d: { e: { f: { g: 1 } } } } } };
    const sanitized = sanitizeDiagnosticDetails({
      Refresh_Token: 'secret',
      tokens: 'kept',
      long: 'x'.repeat(8_001),
      first: inner,
      second: inner,
      list: Array.from({ length: 150 }, (_, index) => index),
      missing: undefined,
      infinite: Infinity,
      big: 12n,
      deep,
      error: new TypeError('broken'),
    });
    // Secret names are matched whole and without regard to case: Refresh_Token is redacted, tokens
    // is not.
    expect(sanitized).toMatchObject({
      Refresh_Token: '[redacted]',
      tokens: 'kept',
      long: `${'x'.repeat(8_000)}...[truncated]`,
      first: { a: 1 },
      second: '[circular]',
      missing: null,
      infinite: 'Infinity',
      big: '12',
      deep: { b: { c: { d: { e: { f: '[max-depth]' } } } } },
      error: { name: 'TypeError', message: 'broken' },
    });
    expect(sanitized.list).toHaveLength(100);
    // A value that isn't a record is wrapped, so that callers always get an object.
    expect(sanitizeDiagnosticDetails('text')).toEqual({ value: 'text' });
  });

  it('are written to the incident log', () => {
    diagnostics.startDiagnosticsSession();
    diagnostics.recordIncident('main-unhandled-rejection');
    diagnostics.recordIncident('renderer-ping-timeout');
    diagnostics.recordIncident('tt-cup-correlation', { process: 'renderer' });
    const { incidentId } = diagnostics.recordIncident('k'.repeat(200));
    expect(incidentId).toMatch(/^INC-[0-9A-Z]+-[0-9A-F]{6}$/);
    // The first three kinds keep their lengths of 24, 21 and 18 characters. The last is cut from
    // 200 to 120.
    expect(lines('incidents.jsonl').map((line) => JSON.parse(line).kind.length)).toEqual([24, 21, 18, 120]);
    // One line comes from the renderer prefix of the kind, the other from the process field in the
    // details.
    expect(lines('renderer.log')).toHaveLength(2);
    expect(diagnostics.currentSession()?.latestIncidentId).toBe(incidentId);
  });

  it('start a new log file when the current one is full', () => {
    diagnostics.startDiagnosticsSession();
    // Exactly at the limit, which is enough: only a smaller file is left in place.
    writeFileSync(file('incidents.jsonl'), 'x'.repeat(MAX_DIAGNOSTIC_FILE_BYTES));
    writeFileSync(file('incidents.jsonl.1'), 'older');
    diagnostics.recordIncident('one');
    expect(lines('incidents.jsonl')).toHaveLength(1);
    // The full file has taken the place of the one that held older.
    expect(readFileSync(file('incidents.jsonl.1'), 'utf8')).toHaveLength(MAX_DIAGNOSTIC_FILE_BYTES);
  });
});

describe('the session', () => {
  // Each row holds the content of the state file and the session id expected from it. Undefined
  // stands for no abnormal session.
  it.each([
    ['{"cleanShutdown":false,"sessionId":"SES-LAST"}', 'SES-LAST'],
    ['{"cleanShutdown":true}', undefined],
    ['{}', undefined],
    ['null', undefined],
    ['{broken', undefined],
  ])('detects whether the previous session ended cleanly: %s', (previous, unclean) => {
    mkdirSync(join(root, 'diagnostics'));
    writeFileSync(file('session-state.json'), previous);
    diagnostics.startDiagnosticsSession();
    expect(diagnostics.previousAbnormalSession?.sessionId).toBe(unclean);
    // Starting a session records an incident just for an unclean predecessor, so otherwise the
    // incident file isn't created.
    expect(existsSync(file('incidents.jsonl'))).toBe(unclean !== undefined);
  });

  it('continues even if the diagnostics folder is not writable', async () => {
    // A plain file with the folder's name makes mkdirSync fail on every platform, without changing
    // permissions.
    writeFileSync(join(root, 'diagnostics'), 'a file where the folder should be');
    diagnostics.startDiagnosticsSession();
    const { incidentId } = diagnostics.recordIncident('one');
    expect(diagnostics.currentDiagnosticsInfo()).toMatchObject({ directory: '', reportsDirectory: '' });
    expect(await reports.writeAutomaticReport(incidentId)).toBeNull();
    diagnostics.endSessionCleanly();
  });
});

describe('reports', () => {
  it('contain the end of each log', async () => {
    diagnostics.startDiagnosticsSession();
    // The file has 3 + 131,066 + 18 = 131,087 bytes, 15 more than readFileTail returns.
    writeFileSync(file('backend.log'), `cut${'x'.repeat(131_066)}end of backend log`.slice(-131_200));
    for (let index = 0; index < 21; index++) {
      const path = file(`reports/TVK-diagnostic-${index}.txt`);
      writeFileSync(path, '');
      // Gives the reports modification times of 1 to 21 seconds after the epoch, so that number 0
      // is the oldest and the order doesn't depend on how fast the files are written.
      utimesSync(path, index + 1, index + 1);
    }
    writeFileSync(file('reports/notes.txt'), '');

    const path = await reports.writeAutomaticReport('INC-1');
    const report = readFileSync(path!, 'utf8');
    expect(report).toContain('Requested incident: INC-1\nApplication version: 1.1.8\n');
    expect(report).toContain('\n\n--- Backend log tail ---\n\n');
    expect(report.endsWith('end of backend log')).toBe(true);
    const kept = readdirSync(file('reports'));
    // The new report makes 22, of which 20 stay: the new one and numbers 2 to 20. The file
    // notes.txt doesn't match the report name and is left alone.
    expect(kept).toHaveLength(21);
    expect(kept).toContain('notes.txt');
    expect(kept).not.toContain('TVK-diagnostic-1.txt');
  });

  it('contain only the end of a long log', () => {
    writeFileSync(join(root, 'long.log'), 'x'.repeat(200_000));
    expect(readFileTail(join(root, 'long.log'))).toHaveLength(131_072);
    expect(readFileTail(join(root, 'none.log'))).toBe('');
    // On Windows, a folder reads as an empty file.
    if (process.platform !== 'win32') expect(readFileTail(root)).toMatch(/^\[unable to read /);
  });
});

describe('messages from the page', () => {
  it('are limited to 20 ordinary incidents per minute', () => {
    let now = 0;
    const intake = new PageIntake(diagnostics, reports, () => now);
    const report = (count: number, fatal: boolean) =>
      Array.from({ length: count }, () => intake.reportDiagnosticEvent({ kind: 'x', fatal })).filter(Boolean)
        .length;
    // Both kinds share one counter. The ordinary events stop at 20, and the fatal ones fill the
    // remaining 30 up to 50.
    expect([report(60, false), report(60, true)]).toEqual([20, 30]);
    // Exactly one window length after the first event, which already opens a new window.
    now = 60_000;
    expect(report(60, false)).toBe(20);
  });

  it("update the session's data at most every 500 milliseconds", () => {
    diagnostics.startDiagnosticsSession();
    let now = 0;
    const intake = new PageIntake(diagnostics, reports, () => now);
    const stored = [];
    for (; now <= 1_200; now += 200) {
      intake.updateDiagnosticContext({ now });
      stored.push((diagnostics.currentSession()!.context.renderer as { now: number }).now);
    }
    // The update at 600 is the first one at least 500 ms after 0, and 1,200 is the next one after
    // 600. Those between are dropped, not stored later.
    expect(stored).toEqual([0, 0, 0, 600, 600, 600, 1_200]);
  });
});
