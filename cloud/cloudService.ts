import type { EventEmitter } from 'node:events';
import type { Settings } from '../settings/settings';
import type { CloudDatabase } from './cloudDatabase';
import type { CloudKeys } from './cloudKeys';
import type { CloudDevices } from './devices/cloudDevices';
import type { BackendDoor } from './door/backendDoor';
import type { Accounts } from './accounts/accounts';
import type { CloudResolvers } from './accounts/cloudContext';
import type { Notifications } from './notifications/notifications';
import type { Route } from './server/http';
import type { SocketRoute } from './server/router';
import type { PoolTokens } from './user-pool/tokens';

/** What every service of the stand-in works with. */
export interface Cloud {
  settings: Settings;
  /** For a service's own files. */
  folder: string;
  /** A service makes its own tables when it starts. */
  database: CloudDatabase;
  keys: CloudKeys;
  tokens: PoolTokens;
  accounts: Accounts;
  notifications: Notifications;
  devices: CloudDevices;
  door: BackendDoor;
  /** A service that keeps something of an event listens here. */
  eventFates: EventEmitter<Record<'deleted' | 'reset', [eventToken: string, company: string]>>;
  sendEmail(to: string, text: string): void;
}

/**
 * What a service adds to the stand-in. It lives in a folder of its own and has one line in `cloudServer.ts`. Operations
 * that the backend's schema lacks stand in a `.graphql` file in that folder.
 */
export interface CloudService {
  /** By names such as "GET /help" or "POST /recordings/*". */
  routes?: Record<string, Route>;
  /** By path. */
  sockets?: Record<string, SocketRoute>;
  resolvers?: CloudResolvers;
}
