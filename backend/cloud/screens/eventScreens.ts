import { GraphQLError } from 'graphql';
import type { Accounts } from '../../accounts/accounts';
import type { Log } from '../../log';
import { requestScreenSnapshot } from '../../readmodels/requestScreenView';
import type { ReadModels } from '../../readmodels/readModels';
import type { TimingDatabase } from '../../storage/timingDatabase';
import type { CloudClient } from '../cloudClient';
import { Delivery } from './delivery';
import { digestOf, packSnapshot } from './snapshotEnvelope';

const STORE_SCREENS = `mutation StoreScreens($event_token: ID!, $screens: [StoredScreenInput!]!, $is_live: Boolean!) {
  storeScreens(event_token: $event_token, screens: $screens, is_live: $is_live)
}`;
const STORE_VIEW = `mutation StoreScreenView($event_token: ID!, $screen_token: ID!, $payload: String) {
  storeScreenView(event_token: $event_token, screen_token: $screen_token, payload: $payload)
}`;

/** The maximum time between two requests to the cloud while a race is open. */
const HEARTBEAT_MS = 10_000;
/** The pause after sending a view grows with its size, so that most of a slow connection stays free. */
const CHARACTERS_PER_MS = 250;
const VIEW_TIMEOUT_MS = 60_000;

export interface ScreenParts {
  accounts: Accounts;
  cloud: CloudClient;
  readModels: ReadModels;
  database: () => TimingDatabase;
  log: Log;
}

interface SentView {
  delivery: Delivery;
  digest: string;
  isTooLarge: boolean;
}

/** Sends the list of an event's screens, then the view of each screen. */
export class EventScreens {
  readonly #list = this.#delivery(() => this.#sendList());
  readonly #views = new Map<string, SentView>();
  /** The list that the cloud has. Null before the first list was sent and while the cloud is unreachable. */
  #sent: { text: string; variables: { is_live: boolean } } | null = null;
  #lastHeartbeatAt = 0;
  #heartbeat: Promise<void> | null = null;
  #isClosed = false;

  constructor(
    private readonly token: string,
    private readonly parts: ScreenParts,
  ) {}

  noteChange(): void {
    this.#list.noteChange();
    for (const { delivery } of this.#views.values()) delivery.noteChange();
  }

  sendWhatIsDue(): void {
    // An older list must not overtake a newer one.
    if (!this.#heartbeat) this.#list.sendIfDue();
    if (!this.#sent) return;
    for (const { delivery } of this.#views.values()) delivery.sendIfDue();
    const isHeartbeatDue =
      this.#sent.variables.is_live && performance.now() - this.#lastHeartbeatAt > HEARTBEAT_MS;
    if (!isHeartbeatDue || this.#list.isRunning || this.#heartbeat) return;
    this.#heartbeat = this.#storeList(this.#sent)
      .catch(this.#fail)
      .finally(() => (this.#heartbeat = null));
  }

  isTooLarge(screenToken: string): boolean {
    return this.#views.get(screenToken)?.isTooLarge ?? false;
  }

  async close(): Promise<void> {
    this.#isClosed = true;
    const deliveries = [this.#list, ...[...this.#views.values()].map(({ delivery }) => delivery)];
    await Promise.all([this.#heartbeat, ...deliveries.map((delivery) => delivery.ended())]);
  }

  #delivery(send: () => Promise<number | void>): Delivery {
    return new Delivery(send, (error) => this.#fail(error));
  }

  readonly #fail = (error: unknown): void => {
    // Sends the list again. It is small, so it is a cheap way to find out when the cloud is back.
    this.#sent = null;
    this.#list.noteChange();
    if (!(error instanceof GraphQLError) && !this.#isClosed)
      this.parts.log.error('screens were not sent', error);
  };

  async #sendList(): Promise<void> {
    const store = this.parts.database().openEvent(this.token);
    if (!store) return;
    for (const screenToken of this.#views.keys())
      if (!store.screens.has(screenToken)) this.#views.delete(screenToken);
    for (const screenToken of store.screens.keys()) {
      if (this.#views.has(screenToken)) continue;
      const delivery = this.#delivery(() => this.#sendView(screenToken));
      this.#views.set(screenToken, { delivery, digest: '', isTooLarge: false });
    }

    const variables = {
      event_token: this.token,
      is_live: [...store.races.values()].some(({ process_passings }) => process_passings),
      screens: [...store.screens.values()].map((screen) => ({
        screen_token: screen.screen_token,
        record: JSON.stringify(screen),
      })),
    };
    const text = JSON.stringify(variables);
    if (text === this.#sent?.text) return;
    await this.parts.database().flushed();
    await this.#storeList({ text, variables });
  }

  async #storeList(list: { text: string; variables: { is_live: boolean } }): Promise<void> {
    this.#lastHeartbeatAt = performance.now();
    await this.parts.cloud.request(STORE_SCREENS, list.variables);
    this.#sent = list;
  }

  async #sendView(screen_token: string): Promise<number | void> {
    const { cloud, database, readModels } = this.parts;
    const view = this.#views.get(screen_token);
    const store = database().openEvent(this.token);
    const screen = store?.screens.get(screen_token);
    if (!view || !store || !screen) return;
    const bytes = Buffer.from(await requestScreenSnapshot(readModels, store, screen));
    const digest = await digestOf(bytes);
    if (digest === view.digest) return;

    const payload = await packSnapshot(bytes, digest);
    view.isTooLarge = payload === null;
    await database().flushed();
    // If there is no payload, the cloud deletes the previous view, so that nobody mistakes it for the current one.
    const variables = { event_token: this.token, screen_token, payload };
    await cloud.request(STORE_VIEW, variables, { timeoutMs: VIEW_TIMEOUT_MS });
    view.digest = digest;
    return (payload?.length ?? 0) / CHARACTERS_PER_MS;
  }
}
