import type { Passing } from '../../renderer/domain/generated/records';
import { announceConfiguration, announceRace } from '../messages/announcements';
import type { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing, StoredRace } from '../storage/records';
import { passingRecord } from './passingRecord';
import type { TimingOutcome } from './timingDraft';

/** Notifies pages and screens of changes, once they are stored. */
export class TimingNotifier {
  constructor(readonly publisher: Publisher) {}

  /** The `liveOnly` fields are only sent with new passings. */
  notify(store: EventStore, outcome: TimingOutcome, screensOnly: boolean, liveOnly?: Partial<Passing>): void {
    this.#notifyPassings(store, outcome.added, screensOnly, liveOnly);
    // Changed passings are only sent to screens. The main window reloads its pages anyway, and would show a changed
    // passing as the newest one.
    this.#notifyPassings(store, outcome.changed, true);
    this.#notifyParticipants(store, outcome);
    this.notifyRemoval(store, outcome.removed);
    for (const race of outcome.flagged) {
      this.notifyRace(store, race, ['checkered_by', 'checkered_at_ts', 'checkered_virtual_lap']);
    }
  }

  /** An empty batch makes the pages reload everything. */
  notifyImport({ token: event_token }: EventStore): void {
    const batch = { event_token, count: 0, passings: [] };
    this.publisher.publish('passingsAdded', batch, { event_token });
  }

  notifyRace(store: EventStore, race: StoredRace, fields: readonly (keyof StoredRace)[]): void {
    const { race_token } = race;
    announceRace(this, store, race);
    announceConfiguration(this, store, {
      fields: fields.map((field) => `races.${race_token}.${field}`),
      races: [race_token],
      structural: true,
    });
  }

  /**
   * Tells live screens to reload their passings. The main window does not receive this message, because it would treat
   * it as a reset of the whole race.
   */
  notifyRemoval(store: EventStore, passings: readonly StoredPassing[]): void {
    const { token: event_token } = store;
    for (const race_token of new Set(passings.map((passing) => passing.race_token))) {
      const reset = { event_token, race_token, reset_scope: 'race-reset' };
      const audience = { event_token, race_token, screensOnly: true };
      if (race_token) this.publisher.publish('raceReset', reset, audience);
    }
  }

  /**
   * Live screens receive data of participants only as part of passings. A new status or penalty is therefore sent with
   * the participant's latest passing.
   */
  #notifyParticipants(store: EventStore, { participants, added, changed }: TimingOutcome) {
    if (participants.length === 0) return;
    const notified = new Set([...added, ...changed].map(({ participant_token }) => participant_token));
    const latest = participants.flatMap(({ participant_token }) => {
      if (notified.has(participant_token)) return [];
      const passings = [...store.passingsOf(participant_token).values()];
      return passings.sort((a, b) => a.timestamp.localeCompare(b.timestamp)).slice(-1);
    });
    this.#notifyPassings(store, latest, true);
  }

  #notifyPassings(
    store: EventStore,
    passings: readonly StoredPassing[],
    screensOnly: boolean,
    liveOnly?: Partial<Passing>,
  ) {
    const { publisher } = this;
    const audience = { event_token: store.token, screensOnly };
    const name = passings.length === 1 ? 'passingAdded' : 'passingsAdded';
    if (passings.length === 0 || !publisher.hasSubscribers(name, audience)) return;

    const records = passings.map((passing) => {
      const record = passingRecord(store, passing);
      return liveOnly ? { ...record, ...liveOnly } : record;
    });
    if (name === 'passingAdded') publisher.publish(name, records[0] as Passing, audience);
    else {
      const message = { event_token: store.token, count: records.length, passings: records };
      publisher.publish(name, message, audience);
    }
  }
}
