/*
 * Watches whether the page in the main window still answers, and asks the operator what to do when
 * the page or the backend fails. A timer calls livenessTick, where RendererLivenessMonitor decides
 * whether to ping or to report a failure; answers return through handleLivenessPong. Page failures
 * go to handleRendererFailure, which takes a lease on the dialog slot, records an incident and
 * acts on the chosen button. Its awaits are followed by a new check, because the lease may have
 * ended meanwhile. Backend failures use a flag in the shared state instead of the slot.
 */
import type { DiagnosticReports } from '../diagnostics/DiagnosticReports';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import {
  clearCloseRequest,
  usableWindow,
  type BackendFailure,
  type MainProcessState,
} from '../MainProcessState';
import type { DesktopShell } from '../shell/DesktopShell';
import { sendToPage } from '../sendToPage';
import { DialogSlot } from './DialogSlot';
import type { NativeDialogs } from './NativeDialogs';
import { RendererLivenessMonitor, type LivenessPolicy } from './RendererLivenessMonitor';

/**
 * Pings at 0, 15 and 30 seconds expire 5 seconds later each, so a page that hangs from the start
 * is reported after 35 seconds.
 */
const LIVENESS_POLICY: LivenessPolicy = { pingIntervalMs: 15_000, ackTimeoutMs: 5_000, missedPingLimit: 3 };
/**
 * Must stay well below ackTimeoutMs, because the monitor takes a longer gap between two ticks for
 * a delay of this process and starts over.
 */
const TICK_MS = 250;

/** Offers to reload the page when it fails. The backend keeps timing. */
export class PageWatchdog {
  readonly slot = new DialogSlot();
  private readonly monitor: RendererLivenessMonitor;
  private interval: NodeJS.Timeout | null = null;

  constructor(
    private readonly shell: DesktopShell,
    private readonly state: MainProcessState,
    private readonly diagnostics: Diagnostics,
    private readonly reports: DiagnosticReports,
    private readonly dialogs: NativeDialogs,
    clock = () => performance.now(),
  ) {
    this.monitor = new RendererLivenessMonitor(clock, LIVENESS_POLICY);
  }

  /** Whether a missing response would mean that the page has hung. */
  isPageMonitorable(): boolean {
    const { state } = this;
    const window = usableWindow(state);
    if (state.shuttingDown || !state.pageReady || state.systemSuspended || state.screenLocked || !window)
      return false;
    // Chromium may slow down a page that is hidden or minimised, so silence would prove nothing
    // there.
    return !window.isLoading() && window.isVisible() && !window.isMinimized();
  }

  /**
   * Drops all pings and misses and closes an open "not responding" dialog, because both describe
   * the page before the change. Dialogs about other failures stay open.
   */
  setPageReady(ready: boolean): void {
    this.state.pageReady = ready;
    this.monitor.reset();
    this.slot.recover();
  }

  /** Called after the window or the system has changed. */
  restartMonitoring(): void {
    this.setPageReady(this.state.pageReady);
    this.livenessTick();
  }

  /** The backend and its timing are not affected. */
  reloadPage(): void {
    const window = usableWindow(this.state);
    if (!window) return;
    // Comes before the reload, so that dialogs about the old page close and failures waiting for
    // the slot give up.
    this.slot.invalidate();
    this.state.closeGuardReady = false;
    clearCloseRequest(this.state);
    // With pageReady false, isPageMonitorable() fails and no pings are sent until
    // setPageReady(true) is called.
    this.setPageReady(false);
    window.reload();
  }

  startWatchdog(): void {
    this.stopWatchdog();
    // unref() keeps this timer from holding the process open.
    this.interval = setInterval(() => this.livenessTick(), TICK_MS).unref();
  }

  stopWatchdog(): void {
    if (this.interval) clearInterval(this.interval);
    this.interval = null;
  }

  /**
   * Returns whether a ping was really sent in this tick.
   */
  livenessTick(): boolean {
    const { sequence, failure, resetReason, schedulerGapMs } = this.monitor.tick(this.isPageMonitorable());
    if (resetReason) {
      // The reset has discarded the misses that the warning was based on.
      this.slot.recover();
      this.noteLiveness({ state: resetReason, schedulerGapMs });
    }
    const sent = sequence !== null && this.ping(sequence);
    // The monitor repeats the failure on each tick until markAlerted(). handleRendererFailure
    // takes the free slot before its first await, so the next tick already finds it busy.
    if (failure && !this.slot.busy) {
      const details = {
        ...failure,
        diagnosticTestActive: false,
        processMetrics: this.shell.processMetrics(),
      };
      this.handleRendererFailure('renderer-ping-timeout', details, { unresponsive: true }).catch((error) =>
        this.diagnostics.log.error('[diagnostics] failed to handle renderer ping timeout', error),
      );
    }
    return sent;
  }

  handleLivenessPong(sequence: unknown): void {
    const answer = this.monitor.notePong(sequence);
    if (!answer) return;
    if (answer.canDismissWarning) this.slot.recover();
    if (!answer.late && !answer.recovered) return;
    const response = answer.late ? 'delayed-response' : 'responsive';
    // If pings 1 and 2 were missed and ping 3 is answered in time, this notes 'responsive'. A late
    // answer to ping 1 alone leaves ping 2 open and notes 'partial-response'.
    this.noteLiveness({ state: answer.canDismissWarning ? response : 'partial-response', ...answer });
  }

  async handleRendererFailure(
    kind: string,
    details: Record<string, unknown>,
    { unresponsive = false } = {},
  ): Promise<void> {
    if (this.state.shuttingDown) return;
    // A hung page may still recover, so its incident is recorded only once the dialog is certain
    // to open. Other failures are recorded at once, even if no dialog follows.
    let incidentId = unresponsive ? null : this.recordWithReport(kind, details);

    // A lasting failure closes the "not responding" dialog and waits here for its release. The
    // result is null if the slot stays with another dialog.
    const lease = await this.slot.acquire(unresponsive);
    if (!lease) return;
    const isCurrent = () => !this.state.shuttingDown && lease.isActive();
    try {
      if (!isCurrent()) return;
      if (unresponsive && !this.isPageMonitorable()) return;
      // Null here means that the misses were answered or that the operator has already been
      // alerted.
      if (kind === 'renderer-ping-timeout' && !this.monitor.failure()) return;
      if (unresponsive) this.monitor.markAlerted();
      incidentId ??= this.recordWithReport(kind, details);

      const ask = () => this.askAboutPage(unresponsive, incidentId!, lease.signal);
      let choice = await ask();
      while (choice === 'save' && isCurrent()) {
        await this.dialogs.saveReport(incidentId);
        // Asks again after saving, because the window of a hung page does not close and this dialog is the only way
        // out.
        if (isCurrent()) choice = await ask();
      }
      // A button returned after the abort is dropped. For a lasting failure the cancel button is
      // 'reload', and obeying it would reload a page that has just been reloaded.
      if (!isCurrent()) return;
      if (choice === 'wait') this.monitor.forgetMisses();
      // saveReport handles its own failure, so the reload follows even if no report could be
      // written.
      if (choice === 'saveAndReload') await this.dialogs.saveReport(incidentId);
      if (!isCurrent()) return;
      if (choice === 'reload' || choice === 'saveAndReload') this.reloadPage();
      if (choice === 'close') this.dialogs.closeApplication();
    } finally {
      // Without the release the slot would stay busy, and a failure waiting in acquire() would
      // never continue.
      lease.release();
    }
  }

  async showBackendStoppedDialog(failure: BackendFailure): Promise<void> {
    const { state, dialogs } = this;
    if (state.shuttingDown) return;
    if (!state.mainWindow) {
      // Without a window the failure is only stored in the shared state. A later one overwrites
      // it.
      state.deferredBackendFailure = failure;
      return;
    }
    // The slot is not involved, so this dialog can be open together with one about the page.
    if (state.backendDialogOpen) return;
    state.backendDialogOpen = true;
    try {
      const incidentId = this.recordWithReport('backend-process-stopped', failure, 'backend');
      const choice = await dialogs.showShellMessageBox({
        type: 'error',
        title: 'backendTitle',
        message: 'backendMessage',
        incidentId,
        buttons: ['save', 'close', 'dismiss'],
        cancel: 'dismiss',
      });
      if (choice === 'save') await dialogs.saveReport(incidentId);
      if (choice === 'close') dialogs.closeApplication();
    } finally {
      state.backendDialogOpen = false;
    }
  }

  /**
   * Dismissing the dialog counts as 'wait' for a hung page, but as 'reload' for other failures.
   */
  private askAboutPage(unresponsive: boolean, incidentId: string, signal: AbortSignal) {
    if (unresponsive) {
      return this.dialogs.showShellMessageBox({
        type: 'warning',
        title: 'unresponsiveTitle',
        message: 'unresponsiveMessage',
        incidentId,
        buttons: ['wait', 'save', 'reload', 'close'],
        cancel: 'wait',
        signal,
      });
    }
    return this.dialogs.showShellMessageBox({
      type: 'error',
      title: 'rendererTitle',
      message: 'rendererMessage',
      incidentId,
      buttons: ['saveAndReload', 'reload', 'close'],
      cancel: 'reload',
      signal,
    });
  }

  private ping(sequence: number): boolean {
    const error = sendToPage(this.state, 'renderer-diagnostic-ping', sequence);
    if (!error) return true;
    // Otherwise the unsent ping would expire and count as a miss of the page.
    this.monitor.cancelSend(sequence);
    this.diagnostics.log.warn('[diagnostics] failed to ping renderer', error);
    return false;
  }

  /**
   * Returns the id without waiting for the report, so a slow or failed write does not hold up the
   * dialog.
   */
  private recordWithReport(kind: string, details: object, reportName = 'automatic'): string {
    const { incidentId } = this.diagnostics.recordIncident(kind, details);
    this.reports
      .writeAutomaticReport(incidentId)
      .catch((error) =>
        this.diagnostics.log.error(`[diagnostics] failed to write ${reportName} report`, error),
      );
    return incidentId;
  }

  private noteLiveness(liveness: Record<string, unknown>): void {
    this.diagnostics.mergeSessionContext({ rendererLiveness: { ...liveness, clock: 'monotonic' } });
  }
}
