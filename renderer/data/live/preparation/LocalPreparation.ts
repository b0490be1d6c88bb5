/*
 * Follows the event's maintenance through the local backend, polling faster while work is in
 * progress. Local reports are published directly when work starts, but an end is first compared
 * with the backend's status. Polled answers are published when they change, or when they confirm
 * an awaited end. Once a maintenance request has cleaned up the local data, the checkpoint views
 * are refetched.
 */
import type { ApolloClient } from '@apollo/client';
import { GetEventCompactPrewarmStatusDocument } from '../../generated/graphql';
import { parseJsonObject } from '../../mutationResults';
import type { EventMaintenanceStatus } from '../eventDataPreparation';
import {
  hasEnded,
  isActiveStatus,
  isEpochConfirmedIdle,
  isLocallyReady,
  isMaintenanceStatus,
} from './maintenanceStatus';
import { IDLE, Poll, refetchCheckpointViews, type PreparationFollower } from './preparationFollower';
import type { PreparationNotices } from './PreparationNotices';

const IDLE_POLL_MS = 2000;
const BUSY_POLL_MS = 700;
const PHASES_AFTER_CLEANUP = ['CLOUD_PENDING', 'SUBMITTING', 'ACCEPTED', 'COMPLETE'];

/** For the desktop. Polls the local backend as long as the event is open. */
export class LocalPreparation implements PreparationFollower {
  readonly #poll = new Poll(() => this.#pollBackend());
  /**
   * Starts as IDLE, so a first answer equal to it is not treated as news.
   */
  #polled = IDLE;
  /**
   * True after a screen has reported the start of work, but not its end. If the work has already ended, the notice has
   * to close although the backend's status stays "ready".
   */
  #awaitsEnd = false;
  #refetchedRequest: string | undefined;
  #isStopped = false;

  constructor(
    readonly client: ApolloClient,
    readonly notices: PreparationNotices,
  ) {
    this.#poll.setInterval(IDLE_POLL_MS);
    this.#poll.runNow();
  }

  handleLocalReport(report: EventMaintenanceStatus): void {
    this.#poll.setInterval(BUSY_POLL_MS);
    this.#awaitsEnd = !hasEnded(report);
    if (this.#awaitsEnd) this.notices.publishPreparationStatus(report);
    else void this.#publishEnd(report);
  }

  republish(): void {
    this.notices.publishPreparationStatus(this.#polled);
  }

  stop(): void {
    this.#isStopped = true;
    this.#poll.setInterval(null);
  }

  /** The work may still be pending in the cloud, so the backend's status is checked first. */
  async #publishEnd(report: EventMaintenanceStatus): Promise<void> {
    // Taken before the request, because a poll may publish a newer phase while this method waits.
    const phaseBefore = this.notices.lastPhase;
    // If the backend is unreachable, IDLE takes the place of its status, so the screen's own
    // result can still be shown.
    const status = (await this.#read()) ?? IDLE;
    // The confirmation arrived during the request, so publishing the older report now would bring
    // back a finished notice.
    if (isEpochConfirmedIdle(status) && this.notices.lastPhase !== phaseBefore) return;
    this.notices.publishPreparationStatus(isMaintenanceStatus(status) ? status : report);
  }

  async #pollBackend(): Promise<void> {
    const status = await this.#read();
    // After a failed request the last status and the current interval remain in force.
    if (!status || this.#isStopped) return;
    const isNew = JSON.stringify(status) !== JSON.stringify(this.#polled);
    this.#polled = status;
    // If a reset was already "ready" before its start was reported, the answer never changes. The
    // awaited end lets it through once, and clearing the flag keeps the following equal answers
    // quiet.
    if (isNew || (this.#awaitsEnd && status.status === 'ready')) {
      if (hasEnded(status)) this.#awaitsEnd = false;
      this.notices.publishPreparationStatus(status);
    }
    this.#poll.setInterval(isActiveStatus(status) || this.#awaitsEnd ? BUSY_POLL_MS : IDLE_POLL_MS);
    if (isNew) this.#refetchAfterMaintenance(status);
  }

  /** Returns null if the backend is unreachable. */
  async #read(): Promise<EventMaintenanceStatus | null> {
    try {
      const { data } = await this.client.query({
        query: GetEventCompactPrewarmStatusDocument,
        variables: { event_token: this.notices.eventToken },
        fetchPolicy: 'no-cache',
      });
      return parseJsonObject(data?.getEventCompactPrewarmStatus) ?? IDLE;
    } catch {
      return null;
    }
  }

  #refetchAfterMaintenance(status: EventMaintenanceStatus): void {
    const { event_token, maintenance_request_id: request, maintenance_phase = '', error } = status;
    // The phase alone is not enough: a status with an error, or one that is not ready locally,
    // does not refetch.
    const isCleanedUp = !error && isLocallyReady(status) && PHASES_AFTER_CLEANUP.includes(maintenance_phase);
    if (
      event_token !== this.notices.eventToken ||
      !isCleanedUp ||
      !request ||
      request === this.#refetchedRequest
    )
      return;
    // Set before the refetch, so a request that moves from CLOUD_PENDING to SUBMITTING refetches
    // once. A failure clears it, and the next changed status of that request can try again.
    this.#refetchedRequest = request;
    refetchCheckpointViews(this.client, event_token).catch(() => (this.#refetchedRequest = undefined));
  }
}
