import { addressOf } from '../../renderer/domain/rules/deviceRecord';
import type { EventStore } from '../storage/eventStore';
import type { StoredDevice } from '../storage/records';
import type { TimingDatabase } from '../storage/timingDatabase';

/**
 * The start or end of an event's use of a reader. `at` is in epoch milliseconds. The event is null if the reader was
 * released.
 */
interface Taking {
  event_token: string | null;
  at: number;
}

interface TakenReader {
  address: string;
  takings: readonly Taking[];
}

interface Span {
  from: number;
  to: number;
}

const KIND = 'taken_readers';
const MAX_TAKINGS = 50;

/** Records when each event used the reader at an address. Readings from such a time belong only to that event. */
export class TakenReaders {
  constructor(private readonly database: () => TimingDatabase) {}

  take(store: EventStore, device: StoredDevice): void {
    if (this.#holderOf(store, device) !== store.token) this.#note(store, device, store.token);
  }

  release(store: EventStore, device: StoredDevice): void {
    if (this.#holderOf(store, device) === store.token) this.#note(store, device, null);
  }

  isUsedElsewhere(store: EventStore, device: StoredDevice): boolean {
    const holder = this.#holderOf(store, device);
    return holder !== null && holder !== store.token && this.database().hasEvent(holder);
  }

  /** Returns the parts of a time span in which no other event used the reader. */
  ownTimes(store: EventStore, device: StoredDevice, { from, to }: Span): Span[] {
    const takings = this.#takingsOf(store, device);
    const own: Span[] = [];
    let since = from;
    for (const [index, { event_token, at }] of takings.entries()) {
      if (event_token === null || event_token === store.token) continue;
      if (at > since) own.push({ from: since, to: Math.min(at, to) });
      const until = takings[index + 1]?.at ?? to;
      // A time in the future was recorded with a wrong clock.
      if (until <= to) since = Math.max(since, until);
    }
    return since < to ? [...own, { from: since, to }] : own;
  }

  #holderOf(store: EventStore, device: StoredDevice): string | null {
    return this.#takingsOf(store, device).at(-1)?.event_token ?? null;
  }

  #note(store: EventStore, device: StoredDevice, event_token: string | null) {
    const address = addressOf(device);
    const takings = [...this.#takingsOf(store, device), { event_token, at: Date.now() }];
    const record: TakenReader = { address, takings: takings.slice(-MAX_TAKINGS) };
    this.database().putCompanyRecord(store.event.company_api_token, KIND, address, record);
  }

  #takingsOf({ event }: EventStore, device: StoredDevice): readonly Taking[] {
    const known = this.database().companyRecords<TakenReader>(event.company_api_token, KIND);
    return known.find(({ address }) => address === addressOf(device))?.takings ?? [];
  }
}
