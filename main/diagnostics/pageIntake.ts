/*
 * Takes incidents and context from the page and limits how much of them reaches Diagnostics.
 * Incidents are counted in fixed windows, and a fatal one also starts an automatic report; context
 * updates are spaced by a minimum interval. Both limits use the injected clock.
 */
import type { DiagnosticEvent } from '../bridge/records';
import type { DiagnosticReports } from './DiagnosticReports';
import type { Diagnostics } from './Diagnostics';

const WINDOW_MS = 60_000;
const MAX_REPORTS = 50;
const MAX_ORDINARY_REPORTS = 20;
const CONTEXT_INTERVAL_MS = 500;

export class PageIntake {
  /**
   * Minus infinity makes the first call open a window whatever the clock shows.
   */
  private windowStartedAt = -Infinity;
  private accepted = 0;
  private lastContextAt = -Infinity;

  constructor(
    private readonly diagnostics: Diagnostics,
    private readonly reports: DiagnosticReports,
    private readonly now = () => performance.now(),
  ) {}

  /** Returns null when the limit is reached. */
  reportDiagnosticEvent(event: DiagnosticEvent): string | null {
    // The event may be null or undefined at run time; it then counts as an ordinary one.
    const { kind, details, fatal } = event ?? {};
    const isFatal = fatal === true;
    if (this.now() - this.windowStartedAt >= WINDOW_MS) {
      this.windowStartedAt = this.now();
      this.accepted = 0;
    }
    if (this.accepted >= (isFatal ? MAX_REPORTS : MAX_ORDINARY_REPORTS)) return null;
    this.accepted++;

    const { incidentId } = this.diagnostics.recordIncident(kind || 'renderer-event', {
      process: 'renderer',
      details,
    });
    if (isFatal) {
      // Not awaited, so the page gets its id at once.
      this.reports
        .writeAutomaticReport(incidentId)
        .catch((error) => this.diagnostics.log.error('[diagnostics] failed to write renderer report', error));
    }
    return incidentId;
  }

  updateDiagnosticContext(context: Record<string, unknown> | undefined): void {
    if (this.now() - this.lastContextAt < CONTEXT_INTERVAL_MS) return;
    this.lastContextAt = this.now();
    this.diagnostics.mergeSessionContext({ renderer: context ?? {} });
  }
}
