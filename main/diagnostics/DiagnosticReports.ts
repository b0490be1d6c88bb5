import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { BUILD_ID, PRODUCT_NAME } from '../buildValues';
import type { DesktopShell, ShellWindow } from '../shell/DesktopShell';
import { readFileTail } from './diagnosticFiles';
import type { Diagnostics } from './Diagnostics';
import { pruneAutomaticReports } from './pruneReports';

/** Plain text files, so that support can read them without a tool. */
export class DiagnosticReports {
  constructor(
    private readonly shell: DesktopShell,
    private readonly diagnostics: Diagnostics,
  ) {}

  buildDiagnosticReport(incidentId: string | null): string {
    const { shell, diagnostics } = this;
    const { facts } = shell;
    const session = diagnostics.currentSession();
    const versions = [facts.shell, facts.engine, facts.runtime];
    const section = (heading: string, file: Parameters<Diagnostics['file']>[0]) => [
      `\n--- ${heading} ---\n`,
      readFileTail(diagnostics.file(file)),
    ];
    return [
      `${PRODUCT_NAME} diagnostic report`,
      `Generated: ${new Date().toISOString()}`,
      `Requested incident: ${incidentId || 'latest/session'}`,
      `Application version: ${facts.appVersion}`,
      `Build ID: ${BUILD_ID}`,
      `Platform: ${session?.platform} ${session?.release} ${session?.arch}`,
      ...versions.map(({ name, version }) => `${name}: ${version ?? 'unknown'}`),
      `Main process memory: ${JSON.stringify(process.memoryUsage())}`,
      `${facts.shell.name} process metrics: ${JSON.stringify(shell.processMetrics())}`,
      `Session: ${JSON.stringify(session, null, 2)}`,
      `Crash dumps directory: ${shell.folders.crashDumps}`,
      ...section('Recent incidents', 'incidents.jsonl'),
      ...section('Main log tail', 'main.log'),
      ...section('Renderer log tail', 'renderer.log'),
      ...section('Backend log tail', 'backend.log'),
    ].join('\n');
  }

  /** Returns null while the diagnostics folder is unavailable. */
  async writeAutomaticReport(incidentId: string): Promise<string | null> {
    const { reportsDirectory, log } = this.diagnostics;
    if (!reportsDirectory) return null;
    const path = join(reportsDirectory, this.reportFileName(incidentId));
    await writeFile(path, this.buildDiagnosticReport(incidentId));
    pruneAutomaticReports(reportsDirectory, log);
    return path;
  }

  /** Returns null if the operator cancels. Rejects if the file cannot be written. */
  async saveDiagnosticReportAs(
    window: ShellWindow | null,
    incidentId: string | null,
  ): Promise<string | null> {
    const parent = window?.isDestroyed() ? null : window;
    const path = await this.shell.showSaveDialog(
      {
        title: 'Save TVK diagnostic report',
        defaultPath: join(this.shell.folders.documents, this.reportFileName(incidentId)),
        filter: { name: 'Text report', extension: 'txt' },
      },
      parent,
    );
    if (!path) return null;
    await writeFile(path, this.buildDiagnosticReport(incidentId));
    return path;
  }

  private reportFileName(incidentId: string | null): string {
    const time = new Date().toISOString().replace(/[:.]/g, '-');
    return `TVK-diagnostic-${time}-${incidentId || this.diagnostics.sessionId || 'session'}.txt`;
  }
}
