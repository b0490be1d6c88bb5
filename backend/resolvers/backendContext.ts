import type { Socket } from 'node:net';
import type { Accounts } from '../accounts/accounts';
import type { Caller } from '../accounts/callers';
import type { Archives } from '../archives/archives';
import type { CloudClient } from '../cloud/cloudClient';
import type { MissedRaceActions } from '../cloud/missedRaceActions';
import type { Publications } from '../cloud/publication/publications';
import type { CloudScreens } from '../cloud/screens/cloudScreens';
import type { RemoteClient, Publisher } from '../messages/publisher';
import type { CloudDeviceSync } from '../readers/cloudDeviceSync';
import type { Readers } from '../readers/readers';
import type { ReadModels } from '../readmodels/readModels';
import { Refusal } from '../refusals';
import type { RaceSimulator } from '../simulation/raceSimulator';
import type { EventStore } from '../storage/eventStore';
import type { ProfileRecords } from '../storage/profileRecords';
import type { TimingDatabase } from '../storage/timingDatabase';
import type { Timing } from '../timing/timing';

export interface Backend {
  readonly accounts: Accounts;
  readonly cloud: CloudClient;
  readonly publications: Publications;
  readonly missedRaceActions: MissedRaceActions;
  readonly cloudScreens: CloudScreens;
  /** Small records that belong to no event. */
  readonly records: ProfileRecords;
  /** Refuses access until someone has signed in on this computer. */
  readonly database: TimingDatabase;
  readonly publisher: Publisher;
  readonly timing: Timing;
  readonly readModels: ReadModels;
  readonly archives: Archives;
  readonly readers: Readers;
  readonly cloudDeviceSync: CloudDeviceSync;
  readonly simulator: RaceSimulator;
}

export interface BackendContext {
  backend: Backend;
  caller: Caller;
  /** Null for a caller with a token, and for the socket of the application's own page. */
  remoteClient: RemoteClient | null;
  /** The caller's connection, which closes when the caller disconnects. */
  connection: Socket;
  disconnect(): void;
}

/** Refuses events that the caller may not access. */
export function eventOf({ backend, caller }: BackendContext, eventToken: string): EventStore {
  const store = backend.database.openEvent(eventToken);
  if (!store) throw new Refusal('EventNotFound');
  if (caller.account && caller.account.company_api_token !== store.event.company_api_token) {
    throw new Refusal('NotAuthorized');
  }
  return store;
}

/** Returns the caller's company. Refuses a request that names another company. */
export function companyOf({ caller }: BackendContext, companyApiToken: string | null | undefined): string {
  const company = caller.account?.company_api_token;
  if (!company || (companyApiToken && companyApiToken !== company)) throw new Refusal('NotAuthorized');
  return company;
}
