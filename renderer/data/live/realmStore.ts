import type { RealmChangedSubscription, RealmUpdatedSubscription } from '../generated/graphql';

/** How the local data stand with the cloud, as the backend last told. */
export type RealmSyncStatus = Partial<NonNullable<RealmUpdatedSubscription['realmUpdated']>>;
export type RealmChange = Partial<NonNullable<RealmChangedSubscription['realmChanged']>>;

export const DEFAULT_REALM_SYNC_STATUS: RealmSyncStatus = { upload_gate_mode: 'LIVE' };
export const DEFAULT_REALM_CHANGE: RealmChange = {};

const listeners = new Set<() => void>();
let snapshot = DEFAULT_REALM_CHANGE;

function setSnapshot(change: RealmChange): void {
  snapshot = change;
  for (const listener of listeners) listener();
}

/** The latest change to the local data, for everybody on the page. */
export const realmChangeStore = {
  getSnapshot: () => snapshot,
  setSnapshot,
  reset: () => setSnapshot(DEFAULT_REALM_CHANGE),
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};
