import { EventEmitter, on } from 'node:events';

/** The prefix is needed because tokens come from outside, and an emitter treats some names specially. */
const nameOf = (eventToken: string) => `event ${eventToken}`;

/** Delivers the messages of one subscription, separately for each event. */
export class Topic<Message> {
  readonly #emitter = new EventEmitter().setMaxListeners(0);

  publish(eventToken: string, message: Message): void {
    this.#emitter.emit(nameOf(eventToken), message);
  }

  subscribe(eventToken: string): AsyncIterable<unknown> {
    return on(this.#emitter, nameOf(eventToken));
  }
}
