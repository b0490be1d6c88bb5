import type { EventStore, SaveListener } from '../../storage/eventStore';
import { EventScreens, type ScreenParts } from './eventScreens';

const CHECK_INTERVAL_MS = 250;

/** Storing a reading never waits for the screens in the cloud. */
export class CloudScreens {
  readonly #events = new Map<string, EventScreens>();
  readonly #timer = setInterval(() => this.#sendWhatIsDue(), CHECK_INTERVAL_MS).unref();

  constructor(private readonly parts: ScreenParts) {}

  /** Must be called after every stored change. */
  onSave: SaveListener = (store, changes) => {
    if (store.screens.size > 0 || changes.remove?.screens) this.#follow(store);
  };

  /** The previous run of TVK may not have sent all changes. */
  onOpen = (store: EventStore): void => {
    if (store.screens.size > 0 && !this.#events.has(store.token)) this.#follow(store);
  };

  isTooLarge(eventToken: string, screenToken: string): boolean {
    return this.#events.get(eventToken)?.isTooLarge(screenToken) ?? false;
  }

  /** Resolves when no more data of a deleted event is being sent. */
  async forget(eventToken: string): Promise<void> {
    const event = this.#events.get(eventToken);
    this.#events.delete(eventToken);
    await event?.close();
  }

  close(): void {
    clearInterval(this.#timer);
    for (const event of this.#events.values()) void event.close();
  }

  #follow({ token }: EventStore) {
    const event = this.#events.get(token) ?? new EventScreens(token, this.parts);
    this.#events.set(token, event);
    event.noteChange();
  }

  #sendWhatIsDue() {
    if (!this.parts.accounts.ownerToken) return;
    for (const event of this.#events.values()) event.sendWhatIsDue();
  }
}
