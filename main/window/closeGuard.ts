/*
 * Holds back the closing of the window until the page has had a chance to object. A close attempt
 * is cancelled and passed to the page as a message, and a timer starts. The page answers through
 * `acknowledge` or `confirm`; if it stays silent, a native dialog lets the operator decide. The
 * progress of a request lives in the shared main process state, not in the guard.
 */
import type { DiagnosticReports } from '../diagnostics/DiagnosticReports';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import { clearCloseRequest, usableWindow, type MainProcessState } from '../MainProcessState';
import { sendToPage } from '../sendToPage';
import type { NativeDialogs } from '../watchdog/NativeDialogs';

const PAGE_REACTION_MS = 4_000;

/** Lets the page keep the window open while an event is live or changes are unsent. */
export class CloseGuard {
  constructor(
    private readonly state: MainProcessState,
    private readonly diagnostics: Diagnostics,
    private readonly reports: DiagnosticReports,
    private readonly dialogs: NativeDialogs,
  ) {}

  handleCloseAttempt(attempt: { prevent(): void }): void {
    const { state } = this;
    // Until the page has called `markReady`, nobody could answer the request, so the window closes
    // at once.
    if (state.closeConfirmed || !state.closeGuardReady) return;
    attempt.prevent();
    // A second attempt during a pending request is still cancelled, but neither restarts the timer
    // nor sends another message.
    if (state.closeRequestPending) return;

    state.closeRequestPending = true;
    if (state.closeFallbackTimer) clearTimeout(state.closeFallbackTimer);
    state.closeFallbackTimer = setTimeout(() => {
      this.handleSilentPage().catch((error) =>
        this.diagnostics.log.error('[diagnostics] failed to show close fallback', error),
      );
    }, PAGE_REACTION_MS);
    // If the page cannot be reached, the timer shows a dialog instead.
    sendToPage(state, 'app-close-requested');
  }

  markReady(): true {
    this.state.closeGuardReady = true;
    return true;
  }

  /** The page asks the operator itself. The window stays open until they answer. */
  acknowledge(): void {
    clearCloseRequest(this.state);
  }

  /**
   * Refusing only clears the request, so the window stays open.
   */
  confirm(confirmed: boolean): boolean {
    clearCloseRequest(this.state);
    if (!confirmed) return false;
    this.dialogs.closeApplication();
    return true;
  }

  private async handleSilentPage(): Promise<void> {
    clearCloseRequest(this.state);
    // The state may have changed during the four seconds of waiting, so a dialog is pointless
    // without a usable window or during shutdown.
    if (this.state.shuttingDown || !usableWindow(this.state)) return;
    const { incidentId } = this.diagnostics.recordIncident('close-guard-renderer-timeout');
    // Not awaited, so that a slow or failed report cannot hold up the dialog.
    this.reports.writeAutomaticReport(incidentId).catch(() => {});
    const choice = await this.dialogs.showShellMessageBox({
      type: 'warning',
      title: 'closeTitle',
      message: 'closeMessage',
      incidentId,
      buttons: ['wait', 'save', 'close'],
      cancel: 'wait',
    });
    // After `save` the window stays open, as it does after `wait`, which matches neither
    // condition.
    if (choice === 'save') await this.dialogs.saveReport(incidentId);
    if (choice === 'close') this.dialogs.closeApplication();
  }
}
