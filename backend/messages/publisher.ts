import type { Subscription } from '../../renderer/domain/generated/records';

export type SubscriptionName = keyof Subscription;
/** What a subscription's reader gets: the payload under the subscription's name. */
export type Message<Name extends SubscriptionName> = { [Key in Name]: NonNullable<Subscription[Name]> };

/** Whom a message concerns; what is left out concerns all. */
export interface Audience {
  event_token?: string;
  race_token?: string | null;
  device_token?: string;
  /** Only pages of the screens web server, which have no other way to learn of changed passings. */
  screensOnly?: boolean;
}

/** A caller without a token, whose work is paced and counted. */
export interface Guest {
  /** To be awaited before each step of work for it. */
  turn(): Promise<void>;
  /** To be awaited before an answer is made. Answers how to tell that it has been read. */
  beginAnswer(): Promise<() => void>;
  /** Answers how to give it back. `lose` ends it when others need it more. */
  takeSubscription(lose: () => void): () => void;
  /** In messages of one subscription. */
  mostUnread: number;
}

export interface Subscriber {
  event_token?: string | null;
  race_token?: string | null;
  device_token?: string | null;
  isScreen: boolean;
  guest?: Guest | null;
  /** Ends the connection of a client that reads too slowly; it comes back and catches up. */
  disconnect(): void;
}

/**
 * A page reads first, and its subscriptions stand a moment later: on a busy computer after seconds. Whoever subscribes also
 * gets what was lately told of these, so no change between the two stays unseen. It does no harm to hear them twice.
 */
const RETOLD: ReadonlySet<SubscriptionName> = new Set([
  'eventConfigurationUpdated',
  'localDeviceUpdated',
  'raceUpdated',
  'realmChanged',
]);
const RETOLD_MS = 10_000;

/** In passings or other messages. A client that leaves so many unread has stopped; it comes back and catches up. */
const LONGEST_QUEUE = 50_000;
/** With so many unread a client is behind, and who can wait gives it time. */
const LONG_QUEUE = 2_000;
const PATIENCE_MS = 100;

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

/** One record for all whom it concerns: a thousand displays that read slowly leave two million unread. */
interface Unread<Item = unknown> {
  item: Item;
  /** In passings or other messages. */
  weight: number;
}

interface Feed {
  subscriber: Subscriber;
  push(message: Unread): void;
  isBehind(): boolean;
}

interface Told {
  name: SubscriptionName;
  payload: unknown;
  audience: Audience;
  at: number;
}

/** Hands what happened to the subscriptions that are open now. */
export class Publisher {
  readonly #feeds = new Map<SubscriptionName, Set<Feed>>();
  #told: Told[] = [];

  /** Call it only after what is told stands on the disk. */
  publish = <Name extends SubscriptionName>(
    name: Name,
    payload: NonNullable<Subscription[Name]>,
    audience: Audience = {},
  ): void => {
    const message = { item: { [name]: payload }, weight: (payload as { count?: number | null }).count ?? 1 };
    for (const feed of this.#feeds.get(name) ?? []) {
      if (concerns(audience, feed.subscriber)) feed.push(message);
    }
    if (!RETOLD.has(name)) return;
    // Only the latest: an older state of a device would be announced once more, and pages read a race again for each.
    const subject = audience.device_token ?? audience.race_token;
    const others = this.#lately().filter(
      (told) => !subject || (told.audience.device_token ?? told.audience.race_token) !== subject,
    );
    this.#told = [...others, { name, payload, audience, at: performance.now() }];
  };

  #lately(): Told[] {
    return this.#told.filter(({ at }) => performance.now() - at < RETOLD_MS);
  }

  /** Whether anyone gets such a message; else it need not be made. */
  isHeard(name: SubscriptionName, audience: Audience): boolean {
    return [...(this.#feeds.get(name) ?? [])].some(({ subscriber }) => concerns(audience, subscriber));
  }

  /** Lets clients read what an import has told so far; not for long, since one of them may have gone to sleep. */
  async letClientsRead(): Promise<void> {
    const end = performance.now() + PATIENCE_MS;
    const isBehind = () =>
      [...this.#feeds.values()].some((feeds) => [...feeds].some((feed) => feed.isBehind()));
    while (isBehind() && performance.now() < end) await new Promise((resolve) => setTimeout(resolve, 2));
  }

  subscriberCount(name: SubscriptionName): number {
    return this.#feeds.get(name)?.size ?? 0;
  }

  /** The messages for one subscriber, after the first ones given and those that are told again. */
  subscribe<Name extends SubscriptionName>(
    name: Name,
    subscriber: Subscriber,
    first: NonNullable<Subscription[Name]>[] = [],
  ): AsyncIterableIterator<Message<Name>> {
    const { guest } = subscriber;
    const release = guest?.takeSubscription(() => subscriber.disconnect());
    const retold = this.#lately().filter((told) => told.name === name && concerns(told.audience, subscriber));
    const queue = new MessageQueue<Message<Name>>(
      [...first, ...retold.map((told) => told.payload)].map(
        (payload) => ({ [name]: payload }) as Message<Name>,
      ),
      () => {
        if (this.#feeds.get(name)?.delete(feed)) release?.();
      },
      guest,
    );
    const feed: Feed = {
      subscriber,
      // Nothing waits for a guest.
      isBehind: () => !guest && queue.weight > LONG_QUEUE,
      push: (message) => {
        queue.push(message as Unread<Message<Name>>);
        if (queue.weight <= LONGEST_QUEUE && queue.length <= (guest?.mostUnread ?? Infinity)) return;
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
  /** Of all that waits to be read. */
  weight = 0;
  #waiting: ((result: IteratorResult<Item>) => void)[] = [];
  #isOver = false;
  #onEnd: () => void;

  constructor(
    first: Item[],
    onEnd: () => void,
    private readonly guest?: Guest | null,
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
