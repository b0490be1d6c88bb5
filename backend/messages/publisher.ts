import type { Subscription } from '../../renderer/domain/generated/records';

export type SubscriptionName = keyof Subscription;
export type Message<Name extends SubscriptionName> = { [Key in Name]: NonNullable<Subscription[Name]> };

/** Determines who receives a message. A missing field does not restrict the audience. */
export interface Audience {
  event_token?: string;
  race_token?: string | null;
  device_token?: string;
  /** Pages of the screens web server have no other way to learn of changed passings. */
  screensOnly?: boolean;
}

/** A client without a token. The work for it is limited, so that it cannot slow down other clients. */
export interface RemoteClient {
  /** Resolves when the next step of work for this client may begin. */
  turn(): Promise<void>;
  /** Waits until another response may be sent. Call the returned function once the client has read the response. */
  beginResponse(): Promise<() => void>;
  /** Returns a function that releases the subscription. `lose` is called if another client gets it. */
  reserveSubscription(lose: () => void): () => void;
  maxUnread: number;
}

export interface Subscriber {
  event_token?: string | null;
  race_token?: string | null;
  device_token?: string | null;
  isScreen: boolean;
  guest?: RemoteClient | null;
  /** Disconnects a client that reads too slowly. It reconnects and catches up. */
  disconnect(): void;
}

/**
 * Recent messages of these kinds are repeated to new subscribers. A page first loads its data and then subscribes, and
 * would otherwise miss the changes in between. Receiving a message twice does no harm.
 */
const REPEATED: ReadonlySet<SubscriptionName> = new Set([
  'eventConfigurationUpdated',
  'localDeviceUpdated',
  'raceUpdated',
  'realmChanged',
]);
const REPEAT_MS = 10_000;

/** A client with more unread passings and messages than this is disconnected, because it has stopped reading. */
const MAX_QUEUE = 50_000;
/** Work that is not urgent pauses while a client has more unread messages than this. */
const LONG_QUEUE = 2_000;
const MAX_WAIT_MS = 100;

function concerns(audience: Audience, subscriber: Subscriber): boolean {
  if (audience.screensOnly && !subscriber.isScreen) return false;
  const isMeant = (told: string | null | undefined, wanted: string | null | undefined) =>
    told == null || wanted == null || told === wanted;
  return (
    isMeant(audience.event_token, subscriber.event_token) &&
    isMeant(audience.race_token, subscriber.race_token) &&
    isMeant(audience.device_token, subscriber.device_token)
  );
}

/** All subscribers share one record, because a thousand slow displays can have two million unread messages. */
interface Unread<Item = unknown> {
  item: Item;
  weight: number;
}

interface Feed {
  subscriber: Subscriber;
  push(message: Unread): void;
  isBehind(): boolean;
}

interface RecentMessage {
  name: SubscriptionName;
  payload: unknown;
  audience: Audience;
  at: number;
}

export class Publisher {
  readonly #feeds = new Map<SubscriptionName, Set<Feed>>();
  #recent: RecentMessage[] = [];

  /** Call this only when the change is on disk. */
  publish = <Name extends SubscriptionName>(
    name: Name,
    payload: NonNullable<Subscription[Name]>,
    audience: Audience = {},
  ): void => {
    const message = { item: { [name]: payload }, weight: (payload as { count?: number | null }).count ?? 1 };
    for (const feed of this.#feeds.get(name) ?? []) {
      if (concerns(audience, feed.subscriber)) feed.push(message);
    }
    if (!REPEATED.has(name)) return;
    // Only the latest message about each device or race is repeated. An older one would show an outdated state, and
    // pages reload a race for each message.
    const subject = audience.device_token ?? audience.race_token;
    const others = this.#recentMessages().filter(
      (told) => !subject || (told.audience.device_token ?? told.audience.race_token) !== subject,
    );
    this.#recent = [...others, { name, payload, audience, at: performance.now() }];
  };

  #recentMessages(): RecentMessage[] {
    return this.#recent.filter(({ at }) => performance.now() - at < REPEAT_MS);
  }

  hasSubscribers(name: SubscriptionName, audience: Audience): boolean {
    return [...(this.#feeds.get(name) ?? [])].some(({ subscriber }) => concerns(audience, subscriber));
  }

  /**
   * Pauses an import, so that clients can read what it has published. The pause is short, because a client may be
   * asleep.
   */
  async letClientsRead(): Promise<void> {
    const end = performance.now() + MAX_WAIT_MS;
    const isBehind = () =>
      [...this.#feeds.values()].some((feeds) => [...feeds].some((feed) => feed.isBehind()));
    while (isBehind() && performance.now() < end) await new Promise((resolve) => setTimeout(resolve, 2));
  }

  subscriberCount(name: SubscriptionName): number {
    return this.#feeds.get(name)?.size ?? 0;
  }

  /** Yields the messages in `first`, then recent messages that the subscriber may have missed, then new ones. */
  subscribe<Name extends SubscriptionName>(
    name: Name,
    subscriber: Subscriber,
    first: NonNullable<Subscription[Name]>[] = [],
  ): AsyncIterableIterator<Message<Name>> {
    const { guest } = subscriber;
    const release = guest?.reserveSubscription(() => subscriber.disconnect());
    const repeated = this.#recentMessages().filter(
      (told) => told.name === name && concerns(told.audience, subscriber),
    );
    const queue = new MessageQueue<Message<Name>>(
      [...first, ...repeated.map((told) => told.payload)].map(
        (payload) => ({ [name]: payload }) as Message<Name>,
      ),
      () => {
        if (this.#feeds.get(name)?.delete(feed)) release?.();
      },
      guest,
    );
    const feed: Feed = {
      subscriber,
      // Remote clients never count as behind, because no work may wait for them.
      isBehind: () => !guest && queue.weight > LONG_QUEUE,
      push: (message) => {
        queue.push(message as Unread<Message<Name>>);
        if (queue.weight <= MAX_QUEUE && queue.length <= (guest?.maxUnread ?? Infinity)) return;
        void queue.return();
        subscriber.disconnect();
      },
    };
    const feeds = this.#feeds.get(name) ?? new Set();
    this.#feeds.set(name, feeds.add(feed));
    return queue;
  }
}

class MessageQueue<Item> implements AsyncIterableIterator<Item> {
  #messages: Unread<Item>[];
  weight = 0;
  #waiting: ((result: IteratorResult<Item>) => void)[] = [];
  #isOver = false;
  #onEnd: () => void;

  constructor(
    first: Item[],
    onEnd: () => void,
    private readonly guest?: RemoteClient | null,
  ) {
    this.#messages = first.map((item) => ({ item, weight: 0 }));
    this.#onEnd = onEnd;
  }

  get length(): number {
    return this.#messages.length;
  }

  push(message: Unread<Item>): void {
    const reader = this.#waiting.shift();
    if (reader) return reader({ value: message.item, done: false });
    this.#messages.push(message);
    this.weight += message.weight;
  }

  async next(): Promise<IteratorResult<Item>> {
    const result = await this.#nextMessage();
    if (this.guest && !result.done) await this.guest.turn();
    return result;
  }

  async #nextMessage(): Promise<IteratorResult<Item>> {
    if (this.#isOver) return { value: undefined, done: true };
    const message = this.#messages.shift();
    if (!message) return new Promise((resolve) => this.#waiting.push(resolve));
    this.weight -= message.weight;
    return { value: message.item, done: false };
  }

  async return(): Promise<IteratorResult<Item>> {
    this.#isOver = true;
    this.#messages = [];
    for (const reader of this.#waiting.splice(0)) reader({ value: undefined, done: true });
    this.#onEnd();
    return { value: undefined, done: true };
  }

  [Symbol.asyncIterator]() {
    return this;
  }
}
