import { GraphQLError } from 'graphql';
import type { Accounts } from '../../accounts/accounts';
import type { Log } from '../../log';
import { askScreenSnapshot } from '../../readmodels/askScreenView';
import type { ReadModels } from '../../readmodels/readModels';
import type { EventStore, SaveListener } from '../../storage/eventStore';
import type { EventRecords } from '../../storage/records';
import type { TimingDatabase } from '../../storage/timingDatabase';
import type { CloudClient } from '../cloudClient';
import { digestOf, packSnapshot } from './snapshotEnvelope';

const STORE_SCREENS = `mutation StoreScreens($event_token: ID!, $screens: [StoredScreenInput!]!) {
  storeScreens(event_token: $event_token, screens: $screens)
}`;

const LOOK_EVERY_MS = 250;
const PAUSE_MS = 5000;
/** The results may show a reading so much later than it was stored. */
const SETTLED_MS = 4000;
/** The views of a large field are prepared seldom enough that displays on the spot do not wait for them. */
const REST_FOR_WORK = 10;
const PATIENCE_MS = 30_000;

interface Parts {
  accounts: Accounts;
  cloud: CloudClient;
  readModels: ReadModels;
  database: () => TimingDatabase;
  log: Log;
}

interface Followed {
  /** Null while the cloud has all that was stored. */
  changedAt: number | null;
  restsUntil: number;
  sending: Promise<void> | null;
  /** What the cloud has: the JSON text of all records, and by screen the digest of its payload. */
  records: string;
  digests: Map<string, string>;
}

/** Sends the cloud what changed of the events' screens. No reading ever waits for it. */
export class CloudScreens {
  readonly #events = new Map<string, Followed>();
  readonly #timer = setInterval(() => this.#sendWhatIsDue(), LOOK_EVERY_MS).unref();
  #isClosed = false;

  constructor(private readonly parts: Parts) {}

  /** Call it after every stored change. Opening an event is one, so what the last run left unsent follows then. */
  onSave: SaveListener = (store, changes) => {
    if (store.screens.size === 0 && !changes.remove?.screens) return;
    const changedAt = performance.now();
    const followed = this.#events.get(store.token);
    if (followed) followed.changedAt = changedAt;
    else {
      const nothingSent = {
        restsUntil: 0,
        sending: null,
        records: '',
        digests: new Map<string, string>(),
      };
      this.#events.set(store.token, { changedAt, ...nothingSent });
    }
  };

  /** Resolves when nothing of a deleted event is on its way any more. */
  async forget(eventToken: string): Promise<void> {
    const sending = this.#events.get(eventToken)?.sending;
    this.#events.delete(eventToken);
    await sending;
  }

  close(): void {
    this.#isClosed = true;
    clearInterval(this.#timer);
  }

  #sendWhatIsDue(): void {
    const { accounts, log } = this.parts;
    if (!accounts.ownerToken) return;
    for (const [eventToken, followed] of this.#events) {
      const now = performance.now();
      const { changedAt, sending, restsUntil } = followed;
      if (changedAt === null || sending || now < restsUntil) continue;
      followed.restsUntil = now + PAUSE_MS;
      followed.sending = this.#send(eventToken, followed)
        .then(() => {
          if (followed.changedAt === changedAt && now - changedAt > SETTLED_MS) followed.changedAt = null;
        })
        .catch((error: unknown) => {
          if (!(error instanceof GraphQLError) && !this.#isClosed) log.error('screens were not sent', error);
        })
        .finally(() => (followed.sending = null));
    }
  }

  async #send(event_token: string, followed: Followed): Promise<void> {
    const { cloud, database } = this.parts;
    const store = database().openEvent(event_token);
    if (!store) return;
    const screens = [...store.screens.values()];
    const records = JSON.stringify(screens);
    const digests = new Map<string, string>();
    const sent = [];
    const begin = performance.now();
    for (const screen of screens) {
      const { screen_token } = screen;
      const { digest, payload } = await this.#pack(store, screen, followed.digests.get(screen_token));
      digests.set(screen_token, digest);
      sent.push({ screen_token, record: JSON.stringify(screen), payload });
    }
    followed.restsUntil = begin + Math.max(PAUSE_MS, REST_FOR_WORK * (performance.now() - begin));
    if (records === followed.records && sent.every(({ payload }) => !payload)) return;

    await database().flushed();
    await cloud.ask(STORE_SCREENS, { event_token, screens: sent }, { patienceMs: PATIENCE_MS });
    Object.assign(followed, { records, digests });
  }

  /** Without a payload when the cloud has it already. */
  async #pack(store: EventStore, screen: EventRecords['screens'], sentDigest: string | undefined) {
    const bytes = Buffer.from(await askScreenSnapshot(this.parts.readModels, store, screen));
    const digest = await digestOf(bytes);
    if (digest === sentDigest) return { digest, payload: null };
    const payload = await packSnapshot(bytes, digest);
    if (!payload) this.parts.log.info(`the view of screen ${screen.screen_token} is too large for the cloud`);
    return { digest, payload };
  }
}
