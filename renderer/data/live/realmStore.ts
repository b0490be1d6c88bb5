import { ValueStore } from '../../domain/stores/storeProtocol';
import type { RealmChangedSubscription, RealmUpdatedSubscription } from '../generated/graphql';

/** The synchronization of the local data with the cloud, as last reported by the backend. */
export type RealmSyncStatus = Partial<NonNullable<RealmUpdatedSubscription['realmUpdated']>>;
export type RealmChange = Partial<NonNullable<RealmChangedSubscription['realmChanged']>>;

export const DEFAULT_REALM_SYNC_STATUS: RealmSyncStatus = { upload_gate_mode: 'LIVE' };
export const DEFAULT_REALM_CHANGE: RealmChange = {};

/** The latest change to the local data, shared by the whole page. */
export const realmChangeStore = new ValueStore('RealmChangeStore', DEFAULT_REALM_CHANGE);
