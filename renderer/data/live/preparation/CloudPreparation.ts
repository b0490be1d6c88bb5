/*
 * Follows work on the event's data through the cloud's maintenance status. A local report whose
 * stage is in the table starts a poll, and each changed answer is published as a notice until
 * shortly after the work has ended. The failure stored for the stage has two uses: it marks the
 * poll as active, and it describes the error if a request fails. A finished checkpoint reset also
 * refetches the checkpoint views.
 */
import type { ApolloClient } from '@apollo/client';
import { errorMessage } from '../../../domain/formats/errorMessage';
import { GetEventMaintenanceStatusDocument } from '../../generated/graphql';
import { parseJsonObject } from '../../mutationResults';
import type { EventMaintenanceStatus } from '../eventDataPreparation';
import { hasEnded, isActiveStatus } from './maintenanceStatus';
import { IDLE, Poll, refetchCheckpointViews, type PreparationFollower } from './preparationFollower';
import type { PreparationNotices } from './PreparationNotices';

const POLL_MS = 1200;
/**
 * Answers that change within this time after the end are still published.
 */
const POLL_AFTER_END_MS = 2200;

const CHECKPOINT_RESET_FAILED = {
  action: 'RESET_CHECKPOINT_LIVE_TIMING_DATA',
  stage: 'action_reset_cleanup_failed',
  cleanup_scope: 'checkpoint-reset',
};

/** The stages that announce work in the cloud, with the failure to report if the cloud is unreachable. */
const FAILURE_OF_STAGE: Partial<Record<string, EventMaintenanceStatus>> = {
  action_reset_queued: { stage: 'action_reset_failed' },
  action_clone_queued: { action: 'CLONE_EVENT_DATA', stage: 'action_clone_failed' },
  action_device_purge_queued: {
    action: 'PURGE_DEVICE_PASSINGS',
    stage: 'action_reset_cleanup_failed',
    cleanup_scope: 'device-purge',
  },
  action_rewind_queued: { action: 'REWIND_CLOUD_DEVICE_PASSINGS', stage: 'action_rewind_failed' },
  action_resetting_checkpoint: CHECKPOINT_RESET_FAILED,
  action_checkpoint_reset_queued: CHECKPOINT_RESET_FAILED,
};

/** For the web build. Polls the cloud only during work that this page has announced. */
export class CloudPreparation implements PreparationFollower {
  readonly #poll = new Poll(() => this.#pollCloud());
  /** What to report if the cloud becomes unreachable. Null while this page has announced no work. */
  #failure: EventMaintenanceStatus | null = null;
  #polled: EventMaintenanceStatus | null = null;
  /**
   * Not cleared by stop(), so a reset that is reported again with the same key does not refetch
   * the views twice.
   */
  #refetchedReset = '';
  #endTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly client: ApolloClient,
    readonly notices: PreparationNotices,
  ) {}

  handleLocalReport(report: EventMaintenanceStatus): void {
    const failure = FAILURE_OF_STAGE[report.stage ?? ''];
    if (failure && isActiveStatus(report)) {
      // Clears what earlier work left behind. Its end timer would otherwise stop the new poll, and
      // an answer equal to the last one would not be published. It also clears #failure, so it has
      // to come before the assignment.
      this.stop();
      this.#failure = failure;
      this.#poll.setInterval(POLL_MS);
      this.#poll.runNow();
    } else if (hasEnded(report)) this.stop();
    // Comes before any answer of the poll started above, because #pollCloud publishes only after
    // an await.
    this.notices.publishPreparationStatus(report);
  }

  republish(): void {
    // Before the first answer there is nothing to publish again, since local reports are not
    // stored.
    if (this.#polled) this.notices.publishPreparationStatus(this.#polled);
  }

  stop(): void {
    this.#failure = null;
    this.#polled = null;
    this.#poll.setInterval(null);
    clearTimeout(this.#endTimer);
  }

  async #pollCloud(): Promise<void> {
    const status = await this.#read();
    // A null #failure means that stop() ran during the request. Returning early for an equal
    // answer also protects the end timer: polls come every 1200 ms, so restarting the 2200 ms
    // timer on each of them would keep it from ever firing.
    if (!this.#failure || JSON.stringify(status) === JSON.stringify(this.#polled)) return;
    this.#polled = status;
    this.notices.publishPreparationStatus(status);
    this.#refetchAfterReset(status);
    clearTimeout(this.#endTimer);
    if (hasEnded(status)) this.#endTimer = setTimeout(() => this.stop(), POLL_AFTER_END_MS);
  }

  async #read(): Promise<EventMaintenanceStatus> {
    const event_token = this.notices.eventToken;
    try {
      const { data } = await this.client.query({
        query: GetEventMaintenanceStatusDocument,
        variables: { event_token },
        fetchPolicy: 'no-cache',
      });
      return parseJsonObject(data?.getEventMaintenanceStatus) ?? IDLE;
    } catch (failure) {
      const error = errorMessage(failure);
      // The fixed fields come last and override those of the stored failure. If stop() has run
      // meanwhile, the spread of null adds nothing and #pollCloud discards the result.
      return {
        ...this.#failure,
        event_token,
        status: 'failed',
        reason: 'action_recalculation',
        in_flight: false,
        error,
      };
    }
  }

  #refetchAfterReset(status: EventMaintenanceStatus): void {
    if (status.status !== 'ready' || status.cleanup_scope !== 'checkpoint-reset') return;
    const { job_id, checkpoint_token, race_token, completed_at_ms, updated_at_ms } = status;
    // Missing values are left out, so a status with only checkpoint C and race R gives "C:R".
    // Without any of the values, resets could not be told apart, and nothing is refetched.
    const reset = [job_id, checkpoint_token, race_token, completed_at_ms, updated_at_ms]
      .filter(Boolean)
      .join(':');
    if (reset === '' || reset === this.#refetchedReset) return;
    this.#refetchedReset = reset;
    refetchCheckpointViews(this.client, this.notices.eventToken, status).catch(() => undefined);
  }
}
