/*
 * Holds the link between an account and an AI assistant as one observable view. Discovery loads
 * the organisations, choosing one loads its status, and a revocation ends in either an unlinked
 * state or an explicitly uncertain one. The methods share one abort controller: whoever starts a
 * request aborts the previous one, and after each await a method gives up if its own signal was
 * aborted. A linked grant also starts a timer, so that the view changes to expired without another
 * request.
 */
import {
  parseBootstrap,
  parseStatus,
  requireRevoked,
  type ConnectorGrant,
  type ConnectorOrganization,
  type ConnectorStatusAnswer,
} from '../../domain/contracts/connectorResponses';
import { connectionContextKey, type ConnectorEnvironment } from '../../domain/contracts/connectorProtocol';
import { ObservableStore } from '../../domain/stores/storeProtocol';
import type { ConnectorTransport } from './connectorTransport';

/**
 * Timers keep their delay as a signed 32-bit number, about 24.8 days in milliseconds. A longer
 * delay would fire almost immediately.
 */
const MAX_TIMEOUT_MS = 2 ** 31 - 1;

export interface ConnectorStatus extends Omit<ConnectorStatusAnswer, 'kind'> {
  /** "unknown": no organisation is chosen, or a revocation could not be confirmed. */
  kind: ConnectorStatusAnswer['kind'] | 'unknown' | 'loading' | 'error';
}

/**
 * The grant is the one shown when the dialog was opened, so it can be compared with the grant of a
 * later status.
 */
type ConnectorDialog = { mode: 'approval' } | { mode: 'details' | 'disconnect'; grant: ConnectorGrant };

export interface ConnectorView {
  hasDiscoveryFailed: boolean;
  organizations: readonly ConnectorOrganization[];
  configuration: ConnectorOrganization | null;
  state: ConnectorStatus;
  revoking: boolean;
  isRevokeUncertain: boolean;
  dialog: ConnectorDialog | null;
}

/**
 * Everything that belongs to the chosen organisation. Spreading it clears these fields together
 * and leaves the list of organisations alone.
 */
const NO_ORGANIZATION = {
  configuration: null,
  state: { kind: 'unknown' },
  revoking: false,
  isRevokeUncertain: false,
  dialog: null,
} as const;
const INITIAL_VIEW: ConnectorView = { hasDiscoveryFailed: false, organizations: [], ...NO_ORGANIZATION };

/**
 * A missing canLink counts as not authorized, and so do the loading, error and expired states.
 */
export const isAuthorized = ({ kind, canLink }: ConnectorStatus): boolean =>
  kind === 'linked' && canLink === true;

/** Stores whether an AI assistant is linked to the account. A new request aborts the previous one. */
export class ConnectorStore extends ObservableStore<ConnectorView> {
  #request = new AbortController();
  #expiry: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly transport: ConnectorTransport | null,
    private readonly environment: ConnectorEnvironment,
  ) {
    super('ConnectorStore', INITIAL_VIEW);
  }

  readonly reset = (): void => {
    this.#newRequest();
    this.replace(INITIAL_VIEW);
  };

  /**
   * Does nothing while a revocation is running or unconfirmed, because the operator must see that the assistant may
   * still have access.
   */
  readonly discover = async (): Promise<void> => {
    const { revoking, isRevokeUncertain } = this.getSnapshot();
    if (revoking || isRevokeUncertain) return;
    this.reset();
    // Taken after the reset, which has just replaced the controller. A later reset or refresh
    // aborts this signal.
    const { signal } = this.#request;
    // Without a transport the view stays in its initial state and no failure is reported.
    if (!this.transport) return;
    const organizations = await this.transport('bootstrap', {}, signal)
      .then((response) => parseBootstrap(response, this.environment))
      .catch(() => null);
    if (signal.aborted) return;
    // A failed request and an invalid response both arrive here as null.
    this.write(organizations ? { organizations } : { hasDiscoveryFailed: true });
    // With several organisations, the state stays unknown until choose is called.
    if (organizations?.length === 1) await this.choose(connectionContextKey(organizations[0]?.context));
  };

  readonly choose = async (key: string): Promise<void> => {
    const configuration = this.getSnapshot().organizations.find(
      ({ context }) => connectionContextKey(context) === key,
    );
    // Written before the refresh so that nothing of the previous organisation stays visible, and
    // because refresh returns early while the revoking flag is set.
    this.write({ ...NO_ORGANIZATION, configuration });
    await this.refresh();
  };

  readonly refresh = async (): Promise<void> => {
    const { configuration, revoking } = this.getSnapshot();
    if (!configuration || revoking) return;
    const { context } = configuration;
    // Also stops the expiry timer, which would otherwise replace the loading state with the old
    // grant.
    const signal = this.#newRequest();
    this.write({ state: { kind: 'loading' } });
    const state = await this.transport?.('status', { context }, signal)
      .then((response) => parseStatus(response, context, this.environment))
      .catch(() => null);
    if (signal.aborted) return;
    if (state) this.#show(state);
    else this.write({ state: { kind: 'error' } });
  };

  /** Revokes only the grant that the open dialog shows. */
  readonly revoke = async (): Promise<void> => {
    const { configuration, state, revoking, dialog } = this.getSnapshot();
    const grantId = state.grant?.id;
    // The open dialog must show the grant that is current now. If the status has changed since,
    // the operator has confirmed something else and nothing is sent.
    if (
      !configuration ||
      revoking ||
      !grantId ||
      dialog?.mode !== 'disconnect' ||
      dialog.grant.id !== grantId
    )
      return;
    const { context } = configuration;
    const signal = this.#newRequest();
    // Set before the first await, so that a second revoke, a refresh, a discovery or closing the
    // dialog is refused from here on.
    this.write({ revoking: true, isRevokeUncertain: false });
    // A failed request counts as unconfirmed, just like a response that does not match this grant,
    // because the service may have carried out the revocation anyway.
    const isRevoked = await this.transport?.('revoke', { context, grantId, confirmed: true }, signal)
      .then((response) => requireRevoked(response, context, grantId, this.environment))
      .then(
        () => true,
        () => false,
      );
    if (signal.aborted) return;
    this.write({ revoking: false });
    // Removing the grant makes #show close the dialog, since the dialog's grant no longer matches.
    if (isRevoked) this.#show({ ...state, kind: 'unlinked', grant: undefined });
    else this.write({ state: { kind: 'unknown' }, isRevokeUncertain: true });
  };

  readonly openDialog = (mode: ConnectorDialog['mode']): void => {
    // Details and disconnect need a grant to show. Without one, the call changes nothing.
    const { grant } = this.getSnapshot().state;
    if (mode === 'approval') this.write({ dialog: { mode } });
    else if (grant) this.write({ dialog: { mode, grant } });
  };

  /** After an unconfirmed revocation, reloads the status to find out whether the grant still exists. */
  readonly closeDialog = (): void => {
    // Read before the write below, which clears the flag.
    const { revoking, isRevokeUncertain } = this.getSnapshot();
    if (revoking) return;
    this.write({ dialog: null, isRevokeUncertain: false });
    if (isRevokeUncertain) void this.refresh();
  };

  /**
   * Callers keep the returned signal and check it after awaiting, because the field already holds
   * a newer controller by then.
   */
  #newRequest(): AbortSignal {
    clearTimeout(this.#expiry);
    this.#request.abort();
    this.#request = new AbortController();
    return this.#request.signal;
  }

  /** Closes a dialog whose grant has changed or is gone. */
  #show(status: ConnectorStatusAnswer): void {
    const timeLeft = status.kind === 'linked' ? Date.parse(status.grant?.expiresAt ?? '') - Date.now() : null;
    const state: ConnectorStatus =
      timeLeft !== null && timeLeft <= 0 ? { ...status, kind: 'expired' } : status;
    const { dialog } = this.getSnapshot();
    // Compares the content, not the objects. An approval dialog has no grant and stays open.
    const isOutdated =
      dialog !== null && 'grant' in dialog && JSON.stringify(dialog.grant) !== JSON.stringify(status.grant);
    this.write({ state, isRevokeUncertain: false, dialog: isOutdated ? null : dialog });

    if (timeLeft === null || timeLeft <= 0) return;
    // With 24 hours left, the timer shows the same status again, which by then has expired. With
    // 30 days left, the delay is cut to about 24.8 days, and a refresh then loads the status and
    // sets the next timer.
    const onTimeout = timeLeft > MAX_TIMEOUT_MS ? () => void this.refresh() : () => this.#show(status);
    this.#expiry = setTimeout(onTimeout, Math.min(timeLeft, MAX_TIMEOUT_MS));
  }
}
