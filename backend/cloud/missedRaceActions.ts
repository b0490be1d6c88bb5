import { GraphQLError } from 'graphql';
import { RACE_ACTIONS_FIELD } from '../../renderer/domain/rules/domainConstants';
import type { Accounts } from '../accounts/accounts';
import type { Log } from '../log';
import { announceConfiguration } from '../messages/announcements';
import type { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { ProfileRecords } from '../storage/profileRecords';
import type { TimingDatabase } from '../storage/timingDatabase';
import { applyRaceAction, type StoredAction } from '../timing/raceActions';
import type { Timing } from '../timing/timing';
import type { CloudClient } from './cloudClient';

const QUERY = `query GetRaceActions($after: Int!) { getRaceActions(after: $after) { number action } }`;
const LAST_NUMBER = 'last_race_action';
const FETCH_INTERVAL_MS = 5000;

interface Parts {
  accounts: Accounts;
  cloud: CloudClient;
  records: ProfileRecords;
  publisher: Publisher;
  timing: Timing;
  database: () => TimingDatabase;
  log: Log;
}

/**
 * Fetches all actions that judges have sent, because the socket never repeats a message, and only the open event has a
 * socket.
 */
export class MissedRaceActions {
  readonly #parts: Parts;
  readonly #timer = setInterval(() => void this.fetch(), FETCH_INTERVAL_MS).unref();
  #isClosed = false;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Never rejects. If fetching fails, the next call fetches the same actions. Each action counts only once. */
  async fetch(): Promise<void> {
    const { accounts, cloud, records, database, log } = this.#parts;
    if (!accounts.ownerToken) return;
    try {
      for (let after = records.read<number>(LAST_NUMBER) ?? 0; ;) {
        const page = await cloud.request<{ number: number; action: string }[]>(QUERY, { after });
        if (page.length === 0 || this.#isClosed) return;
        this.#apply(page.map(({ action }) => JSON.parse(action) as StoredAction));
        await database().flushed();
        after = page.at(-1)!.number;
        records.write(LAST_NUMBER, after);
      }
    } catch (error) {
      if (!(error instanceof GraphQLError)) log.error('fetching the actions of judges failed', error);
    }
  }

  close(): void {
    this.#isClosed = true;
    clearInterval(this.#timer);
  }

  #apply(actions: StoredAction[]): void {
    const { database, timing } = this.#parts;
    const changed = new Set<EventStore>();
    for (const action of actions) {
      // The company may be timing this event on another computer.
      const store = database().openEvent(action.event_token ?? '');
      if (!store || store.pexlaActions.has(action.source_action_id)) continue;
      applyRaceAction(timing, store, action);
      changed.add(store);
    }
    for (const store of changed) announceConfiguration(this.#parts, store, { fields: [RACE_ACTIONS_FIELD] });
  }
}
