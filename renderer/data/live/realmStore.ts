/*
 * Derives partial, non-null types from the realm subscriptions, so that defaults may leave fields
 * out, and creates the store for realm changes with an empty change as its default.
 */
import { ValueStore } from '../../domain/stores/storeProtocol';
import type { RealmChangedSubscription, RealmUpdatedSubscription } from '../generated/graphql';

export type RealmSyncStatus = Partial<NonNullable<RealmUpdatedSubscription['realmUpdated']>>;
export type RealmChange = Partial<NonNullable<RealmChangedSubscription['realmChanged']>>;

export const DEFAULT_REALM_SYNC_STATUS: RealmSyncStatus = { upload_gate_mode: 'LIVE' };
export const DEFAULT_REALM_CHANGE: RealmChange = {};

export const realmChangeStore = new ValueStore('RealmChangeStore', DEFAULT_REALM_CHANGE);
