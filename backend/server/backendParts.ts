/*
 * Builds the parts of the backend, connects them and returns them with the functions that shut
 * them down. Several parts need each other, so they receive functions that look up the accounts or
 * the database when called, not while the parts are being built. A save or the opening of an event
 * store is passed on from here to the parts that follow it. The timing database is opened on first
 * use, and only once the profile has an owner. For shutting down, background work and storage are
 * ended separately.
 */
import { mkdirSync } from 'node:fs';
import { Accounts, type LoadAccount } from '../accounts/accounts';
import { IdTokens, type UserPool } from '../accounts/idTokens';
import { Archives } from '../archives/archives';
import { loadCloudAccount } from '../cloud/cloudAccount';
import { CloudClient } from '../cloud/cloudClient';
import { sendConfigurationNotices } from '../cloud/configurationNotices';
import { MissedRaceActions } from '../cloud/missedRaceActions';
import { Publications } from '../cloud/publication/publications';
import { CloudScreens } from '../cloud/screens/cloudScreens';
import type { Log } from '../log';
import { Publisher } from '../messages/publisher';
import { CloudDeviceSync } from '../readers/cloudDeviceSync';
import { Readers } from '../readers/readers';
import { ReadModels } from '../readmodels/readModels';
import { Refusal } from '../refusals';
import type { Backend } from '../resolvers/backendContext';
import { RaceSimulator } from '../simulation/raceSimulator';
import type { DamageListener } from '../storage/damage';
import type { EventStore, SaveListener } from '../storage/eventStore';
import { ProfileRecords } from '../storage/profileRecords';
import { databaseFile, TimingDatabase } from '../storage/timingDatabase';
import type { StartThread } from '../threads';
import { Timing } from '../timing/timing';

export interface PartsOptions {
  /** The account profile's `data` folder. */
  dataFolder: string;
  userPool: UserPool;
  cloudGraphqlUrl: string;
  /** Replaces the request to the cloud. */
  loadAccount?: LoadAccount;
  startReadModels: StartThread;
  startArchiveWork: StartThread;
  log: Log;
  onDamage?: DamageListener;
}

interface BackendParts {
  backend: Backend;
  /** Resolves when everything stored is on the disk. */
  flushed(): Promise<void>;
  /** Ends all background work. Requests are still answered. */
  stop(): void;
  closeStorage(): Promise<void>;
}

export function createParts(options: PartsOptions): BackendParts {
  const { dataFolder, userPool, log } = options;
  mkdirSync(dataFolder, { recursive: true });
  const onDamage: DamageListener = (damage) => {
    log.info(`damaged data in ${damage.file}: ${damage.records ?? 'the whole file'}`);
    options.onDamage?.(damage);
  };
  const records = new ProfileRecords(dataFolder, onDamage);
  // The accounts are created two lines below and need this client for loading, so the token is
  // looked up at each request. Reading it here directly would fail.
  const cloud: CloudClient = new CloudClient(options.cloudGraphqlUrl, () => accounts.ownerToken);
  const loadAccount = options.loadAccount ?? loadCloudAccount(cloud);
  const accounts = new Accounts(records, new IdTokens(userPool, records), loadAccount);
  const publisher = new Publisher();
  const timing = new Timing(publisher);
  const simulator = new RaceSimulator();
  // The thread gets the path of the database file and is started through this function, not while
  // the parts are built.
  const readModels = new ReadModels(() => options.startReadModels(databaseFile(dataFolder)), publisher, log);
  const archives = new Archives(
    () => options.startArchiveWork(databaseFile(dataFolder)),
    () => backend.database,
  );
  const cloudServices = {
    accounts,
    cloud,
    records,
    publisher,
    timing,
    readModels,
    log,
    // A function, because reading the database here would open it too early, and would be refused
    // in a profile without an owner.
    database: () => backend.database,
  };
  const publications = new Publications(cloudServices);
  const missedRaceActions = new MissedRaceActions(cloudServices);
  const cloudScreens = new CloudScreens(cloudServices);
  const stopNotices = sendConfigurationNotices(cloudServices);
  // Runs for each save of an event store. The readers are reconnected only when races were put,
  // not for other changes.
  const onSave: SaveListener = (store, changes, former) => {
    readModels.onSave(store, changes);
    publications.onSave(store, changes, former);
    cloudScreens.onSave(store, changes, former);
    if (changes.put?.races) readers.reconnect(store);
  };
  const onOpen = (store: EventStore) => {
    cloudScreens.onOpen(store);
    timing.onOpen(store);
  };
  let database: TimingDatabase | null = null;
  // While no database is open there is nothing to wait for, and this resolves at once without
  // opening one.
  const flushed = async () => database?.flushed();
  const readers = new Readers({ publisher, timing, log, database: () => backend.database });
  const cloudDeviceSync = new CloudDeviceSync({ cloud, publisher, timing, log, flushed });
  const backend: Backend = {
    accounts,
    cloud,
    publications,
    missedRaceActions,
    cloudScreens,
    records,
    publisher,
    timing,
    readModels,
    archives,
    readers,
    cloudDeviceSync,
    simulator,
    get database() {
      // Nothing may be written to a profile before it has an owner.
      if (!accounts.stored) throw new Refusal('EventNotFound');
      // The first access opens the database and later ones get the same instance, so there is one
      // set of stores and listeners.
      return (database ??= new TimingDatabase(dataFolder, onSave, onDamage, onOpen));
    },
  };
  // Must come after the backend object, whose getter opens the storage here. With an owner this
  // happens at the start, so that interrupted publications resume. Without one the storage stays
  // closed.
  if (accounts.stored) {
    log.info(`storage open, ${backend.database.eventCount()} events`);
    publications.resume(accounts.stored.company_api_token);
  }

  return {
    backend,
    flushed,
    // Leaves the database and the read models open, since requests still need them. Closing those
    // is left to closeStorage.
    stop: () => {
      simulator.cancelAll();
      timing.close();
      readers.leave();
      cloudDeviceSync.close();
      publications.close();
      missedRaceActions.close();
      cloudScreens.close();
      stopNotices();
    },
    // The read models work on the same database file, so they are closed first and awaited. If the
    // database was never opened, there is nothing more to close.
    closeStorage: async () => {
      await readModels.close();
      database?.close();
    },
  };
}
