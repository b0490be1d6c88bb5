import type { EventEmitter } from 'node:events';
import type { Settings } from '../settings/settings';
import type { CloudDatabase } from './cloudDatabase';
import type { CloudKeys } from './cloudKeys';
import type { CloudDevices } from './devices/cloudDevices';
import type { BackendProxy } from './proxy/backendProxy';
import type { Accounts } from './accounts/accounts';
import type { CloudResolvers } from './accounts/cloudContext';
import type { Notifications } from './notifications/notifications';
import type { Route } from './server/http';
import type { SocketRoute } from './server/router';
import type { PoolTokens } from './user-pool/tokens';

/** What the services of the stand-in have in common. */
export interface Cloud {
  settings: Settings;
  /** The folder in which services store files. */
  folder: string;
  /** Each service creates its own tables when it starts. */
  database: CloudDatabase;
  keys: CloudKeys;
  tokens: PoolTokens;
  accounts: Accounts;
  notifications: Notifications;
  devices: CloudDevices;
  backend: BackendProxy;
  /** Emits the deletion or reset of an event, so that services can remove their data about it. */
  eventLifecycle: EventEmitter<Record<'deleted' | 'reset', [eventToken: string, company: string]>>;
  sendEmail(to: string, text: string): void;
}

/**
 * What a service adds to the stand-in. Each service has its own folder and one line in `cloudServer.ts`. Operations
 * that the backend's schema lacks are declared in a `.graphql` file in that folder.
 */
export interface CloudService {
  /** By name, such as "GET /help" or "POST /recordings/*". */
  routes?: Record<string, Route>;
  /** By path. */
  sockets?: Record<string, SocketRoute>;
  resolvers?: CloudResolvers;
}
