/*
 * Provides what code that follows a preparation needs: the contract of a follower, an idle status
 * to start from, a refetch of the checkpoint queries and a timer for repeated requests. Poll runs
 * at most one request at a time and plans the next when it has ended.
 */
import type { ApolloClient } from '@apollo/client';
import type { OperationName } from '../../PageClient';
import { refetchAffectedQueries } from '../eventConfigurationChanges';
import type { EventMaintenanceStatus } from '../eventDataPreparation';

export interface PreparationFollower {
  handleLocalReport(status: EventMaintenanceStatus): void;
  /** Called when the page's language has changed. */
  republish(): void;
  stop(): void;
}

export const IDLE: EventMaintenanceStatus = { status: 'idle' };

const CHECKPOINT_MAINTENANCE_QUERIES = new Set<OperationName>([
  'GetCheckpointDashboardData',
  'GetCheckpointPassingsPage',
]);

export function refetchCheckpointViews(
  client: ApolloClient,
  eventToken: string,
  { checkpoint_token, race_token }: EventMaintenanceStatus = {},
): Promise<unknown> {
  return refetchAffectedQueries(client, CHECKPOINT_MAINTENANCE_QUERIES, {
    eventToken,
    checkpointTokens: checkpoint_token ? [checkpoint_token] : [],
    raceTokens: race_token ? [race_token] : [],
  });
}

/** Each interval begins when the previous request has ended. */
export class Poll {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #intervalMs: number | null = null;
  #isRunning = false;

  constructor(readonly request: () => Promise<void>) {}

  /** Null stops the polling. */
  setInterval(intervalMs: number | null): void {
    // Setting the same interval again must not restart the timer, or frequent calls would keep
    // postponing the request.
    if (intervalMs === this.#intervalMs) return;
    this.#intervalMs = intervalMs;
    this.#schedule();
  }

  runNow(): void {
    // A call during a request is dropped, not queued.
    if (this.#isRunning) return;
    this.#isRunning = true;
    // Runs after a failed request too, so one failure does not end the polling.
    void this.request().finally(() => {
      this.#isRunning = false;
      this.#schedule();
    });
  }

  #schedule(): void {
    clearTimeout(this.#timer);
    if (this.#intervalMs !== null) this.#timer = setTimeout(() => this.runNow(), this.#intervalMs);
  }
}
