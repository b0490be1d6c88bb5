import { EventEmitter, on } from 'node:events';

/** An emitter gives some names a meaning of its own, and a token comes from outside. */
const nameOf = (eventToken: string) => `event ${eventToken}`;

/** The messages of one of the stand-in's own subscriptions, by event. */
export class Topic<Message> {
  readonly #emitter = new EventEmitter().setMaxListeners(0);

  publish(eventToken: string, message: Message): void {
    this.#emitter.emit(nameOf(eventToken), message);
  }

  /** What the subscription's resolver answers. */
  subscribe(eventToken: string): AsyncIterable<unknown> {
    return on(this.#emitter, nameOf(eventToken));
  }
}
