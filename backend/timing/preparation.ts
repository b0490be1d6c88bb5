/**
 * How long finished work is still reported. The page polls every one or two seconds, and must see the end at least
 * once.
 */
const SHOWN_MS = 5000;

interface Work {
  /** For example "checkpoint-reset". */
  cleanup_scope?: string;
  race_token?: string | null;
  checkpoint_token?: string;
  device_token?: string;
}

/**
 * Reports work in progress on an event to the page: the preparation of the first results after the event is opened, or
 * a long action of the operator.
 */
export class Preparation {
  readonly #shown = new Map<string, { status: Record<string, unknown>; since: number }>();

  statusOf(eventToken: string): Record<string, unknown> {
    const shown = this.#shown.get(eventToken);
    const isOver = shown?.status.status !== 'running' && performance.now() - (shown?.since ?? 0) > SHOWN_MS;
    return shown && !isOver ? shown.status : { event_token: eventToken, status: 'idle' };
  }

  async untilReady(eventToken: string, results: Promise<unknown>): Promise<void> {
    this.#set(eventToken, { status: 'running', in_flight: true });
    try {
      await results;
      this.#set(eventToken, { status: 'ready', in_flight: false });
    } catch (error) {
      this.#set(eventToken, { status: 'failed', error: textOf(error), in_flight: false });
    }
  }

  /** The action of a cleanup returns the number of removed passings. */
  async during(
    eventToken: string,
    work: Work,
    run: () => Promise<{ processed_passing_rows: number } | void>,
  ): Promise<void> {
    const details = { ...work, reason: 'action_recalculation' };
    const stage = details.cleanup_scope ? 'action_reset_cleanup_complete' : 'action_ready';
    this.#set(eventToken, { ...details, status: 'running', stage: 'action_recalculating', in_flight: true });
    try {
      const counts = (await run()) ?? {};
      this.#set(eventToken, { ...details, ...counts, status: 'ready', stage, in_flight: false });
    } catch (error) {
      this.#set(eventToken, { ...details, status: 'failed', error: textOf(error), in_flight: false });
      throw error;
    }
  }

  /** A cloned event is ready from the beginning. */
  cloned(eventToken: string): void {
    const details = { reason: 'action_recalculation', stage: 'action_clone_ready' };
    this.#set(eventToken, { ...details, status: 'ready', in_flight: false });
  }

  #set(eventToken: string, status: Record<string, unknown>) {
    this.#shown.set(eventToken, {
      status: { event_token: eventToken, ...status, updated_at_ms: Date.now() },
      since: performance.now(),
    });
  }
}

const textOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));
