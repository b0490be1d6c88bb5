/*
 * Keeps the participants of each race in a store that its screens share and loads them directly
 * from the backend. A reload compares the new records with the held ones and reuses the objects of
 * those that have not changed, so that screens can compare by identity. Clearing a store raises
 * its generation. A request remembers the generation it started with, and its response is dropped
 * if the two differ.
 */
import type { ApolloClient } from '@apollo/client';
import type { Participant } from '../../domain/generated/records';
import { RaceParticipants } from '../../domain/stores/raceParticipants';
import { RaceStores } from '../../domain/stores/raceStores';
import { ObservableStore } from '../../domain/stores/storeProtocol';
import { GetParticipantsListDocument } from '../generated/graphql';

type ParticipantsListSnapshot = {
  participants: readonly Participant[];
  loading: boolean;
  /** Increases when the list is cleared. */
  generation: number;
};

/**
 * The participants of one race, shared by all its screens. Bypasses the client cache, which takes seconds to process
 * thousands of participants.
 */
class ParticipantsListStore extends ObservableStore<ParticipantsListSnapshot> {
  merged = new RaceParticipants();
  #refetch: Promise<void> | null = null;

  constructor(
    readonly eventToken: string | null,
    readonly raceToken: string | null,
  ) {
    super('ParticipantsListStore', { participants: [], loading: true, generation: 0 });
  }

  /** Concurrent callers share one request. */
  refetch(client: ApolloClient): Promise<void> {
    if (!this.eventToken || !this.raceToken) return Promise.resolve();
    if (this.#refetch) return this.#refetch;

    const refetch = this.#load(client, this.eventToken, this.raceToken).finally(() => {
      // After a clear, a newer request may already be stored here, and the older one must not
      // remove it.
      if (this.#refetch === refetch) this.#refetch = null;
    });
    this.#refetch = refetch;
    return refetch;
  }

  clear(): void {
    // Forgets the running request, so that the next caller sends a new one instead of waiting for
    // an outdated response.
    this.#refetch = null;
    this.merged = new RaceParticipants();
    this.write({ participants: [], loading: true, generation: this.getSnapshot().generation + 1 });
  }

  async #load(client: ApolloClient, event_token: string, race_token: string): Promise<void> {
    const { generation } = this.getSnapshot();
    const isCurrent = () => generation === this.getSnapshot().generation;
    try {
      const { data } = await client.query({
        query: GetParticipantsListDocument,
        variables: { event_token, filter: [{ field_name: 'race_token', value: race_token }] },
        fetchPolicy: 'no-cache',
      });
      if (isCurrent()) this.#update(data?.getParticipantsList ?? []);
    } finally {
      // Also runs after a failure, which still reaches the caller. It is needed after an empty
      // response too: an empty list equals the initial one, so #update writes nothing.
      if (isCurrent() && this.getSnapshot().loading) this.write({ loading: false });
    }
  }

  /** Unchanged participants keep their objects. */
  #update(loaded: readonly Participant[]): void {
    const { participants } = this.getSnapshot();
    const known = new Map(participants.map((participant) => [participant.participant_token, participant]));
    const updated = loaded.map((participant) => {
      const before = known.get(participant.participant_token);
      return before && isSameRecord(before, participant) ? before : participant;
    });
    // The order counts as well: the same records in another order are written as a change.
    const isUnchanged =
      updated.length === participants.length &&
      updated.every((record, index) => record === participants[index]);
    // Skipping the write spares the screens a render after a reload without changes.
    if (!isUnchanged) this.write({ participants: updated });
  }
}

/**
 * Goes through the fields of the newly loaded record. Lists and nested objects are new in each
 * response, so these are compared by their JSON text.
 */
function isSameRecord(before: Participant, after: Participant): boolean {
  const fields = Object.keys(after) as (keyof Participant)[];
  return fields.every((field) => {
    const value = after[field];
    const isList = typeof value === 'object';
    return before[field] === value || (isList && JSON.stringify(before[field]) === JSON.stringify(value));
  });
}

export const participantsLists = new RaceStores(
  (eventToken, raceToken) => new ParticipantsListStore(eventToken, raceToken),
);
