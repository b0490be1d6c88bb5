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

export interface Cloud {
  settings: Settings;
  folder: string;
  /** Each service creates its own tables when it starts. */
  database: CloudDatabase;
  keys: CloudKeys;
  tokens: PoolTokens;
  accounts: Accounts;
  notifications: Notifications;
  devices: CloudDevices;
  backend: BackendProxy;
  /** Lets services remove their data about a deleted or reset event. */
  eventLifecycle: EventEmitter<Record<'deleted' | 'reset', [eventToken: string, company: string]>>;
  sendEmail(to: string, text: string): void;
}

/**
 * Each service has its own folder and one line in `cloudServer.ts`. A `.graphql` file in the folder declares operations
 * that the backend's schema lacks.
 */
export interface CloudService {
  /** By name, such as "GET /help" or "POST /recordings/*". */
  routes?: Record<string, Route>;
  /** By path. */
  sockets?: Record<string, SocketRoute>;
  resolvers?: CloudResolvers;
}
