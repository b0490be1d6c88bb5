import type { Subscription } from '../../renderer/domain/generated/records';

export type SubscriptionName = keyof Subscription;
/** What a subscriber receives: the payload under the subscription's name. */
export type Message<Name extends SubscriptionName> = { [Key in Name]: NonNullable<Subscription[Name]> };

/** Who receives a message. A missing field means everyone. */
export interface Audience {
  event_token?: string;
  race_token?: string | null;
  device_token?: string;
  /** Only pages of the screens web server, which have no other way to learn of changed passings. */
  screensOnly?: boolean;
}

/** A client without a token. Its work is limited, so that it cannot slow down the others. */
export interface RemoteClient {
  /** Wait for this before each step of work for the client. */
  turn(): Promise<void>;
  /** Waits for a free slot. Call the returned function once the client has read the response. */
  beginResponse(): Promise<() => void>;
  /** Returns a function that releases the subscription. `lose` is called when others need the subscription more. */
  reserveSubscription(lose: () => void): () => void;
  /** The maximum number of unread messages in one subscription. */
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
 * A page first loads its data and then subscribes, on a busy computer seconds later. New subscribers therefore also
 * receive recent messages of these kinds, so that they miss no change. Receiving a message twice does no harm.
 */
const REPEATED: ReadonlySet<SubscriptionName> = new Set([
  'eventConfigurationUpdated',
  'localDeviceUpdated',
  'raceUpdated',
  'realmChanged',
]);
const REPEAT_MS = 10_000;

/** In passings or other messages. A client with this many unread has stopped reading and is disconnected. */
const MAX_QUEUE = 50_000;
/** A client with this many unread is behind. Work that can wait gives it time to read. */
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
  /** The number of passings, or 1 for any other message. */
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

/** Delivers messages to the open subscriptions. */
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
    // Only the latest message about each device or race is kept. Repeating an older one would show an outdated state,
    // and pages reload a race for each message.
    const subject = audience.device_token ?? audience.race_token;
    const others = this.#recentMessages().filter(
      (told) => !subject || (told.audience.device_token ?? told.audience.race_token) !== subject,
    );
    this.#recent = [...others, { name, payload, audience, at: performance.now() }];
  };

  #recentMessages(): RecentMessage[] {
    return this.#recent.filter(({ at }) => performance.now() - at < REPEAT_MS);
  }

  /** Whether anyone would receive such a message. Otherwise there is no need to create it. */
  hasSubscribers(name: SubscriptionName, audience: Audience): boolean {
    return [...(this.#feeds.get(name) ?? [])].some(({ subscriber }) => concerns(audience, subscriber));
  }

  /** Lets clients read what an import has published so far. The wait is short, because a client may be asleep. */
  async letClientsRead(): Promise<void> {
    const end = performance.now() + MAX_WAIT_MS;
    const isBehind = () =>
      [...this.#feeds.values()].some((feeds) => [...feeds].some((feed) => feed.isBehind()));
    while (isBehind() && performance.now() < end) await new Promise((resolve) => setTimeout(resolve, 2));
  }

  subscriberCount(name: SubscriptionName): number {
    return this.#feeds.get(name)?.size ?? 0;
  }

  /** Returns the messages for one subscriber, starting with `first` and the repeated recent ones. */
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
      // Nothing waits for a remote client.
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
  /** The weight of all unread messages. */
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
