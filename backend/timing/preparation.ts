/** The page asks every second or two; it has to see the end of a piece of work once. */
const SHOWN_MS = 5000;

interface Work {
  /** What the work was for, such as "checkpoint-reset". */
  cleanup_scope?: string;
  race_token?: string | null;
  checkpoint_token?: string;
  device_token?: string;
}

/**
 * Progress of work that an operator started and the page waits for. The event itself is always ready: it is held in
 * memory.
 */
export class Preparation {
  readonly #statuses = new Map<string, Record<string, unknown> & { updated_at_ms: number }>();

  statusOf(eventToken: string): Record<string, unknown> {
    const status = this.#statuses.get(eventToken);
    const isOver = status && status.status !== 'running' && Date.now() - status.updated_at_ms > SHOWN_MS;
    return status && !isOver ? status : { event_token: eventToken, status: 'idle' };
  }

  /** Does the work while the page shows it as running. */
  during<Result>(eventToken: string, details: Work, work: () => Result): Result {
    const stage = details.cleanup_scope ? 'action_reset_cleanup_complete' : 'action_ready';
    this.#set(eventToken, { ...details, status: 'running', stage: 'action_recalculating', in_flight: true });
    try {
      const result = work();
      this.#set(eventToken, { ...details, status: 'ready', stage, in_flight: false });
      return result;
    } catch (error) {
      const text = error instanceof Error ? error.message : String(error);
      this.#set(eventToken, { ...details, status: 'failed', error: text, in_flight: false });
      throw error;
    }
  }

  #set(eventToken: string, status: Record<string, unknown>) {
    const reason = 'action_recalculation';
    this.#statuses.set(eventToken, { event_token: eventToken, reason, ...status, updated_at_ms: Date.now() });
  }
}
