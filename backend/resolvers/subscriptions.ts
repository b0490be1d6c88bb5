/*
 * Connects each GraphQL subscription to the publisher under the same name. Most share messagesOf,
 * which combines the client's filter with details of its connection. realmUpdated subscribes
 * directly, since it takes no filter and also hands over the current sync status.
 */
import type { Resolvers } from '../generated/resolvers';
import type { Subscriber, SubscriptionName } from '../messages/publisher';
import type { BackendContext } from './backendContext';
import { syncStatus } from './cloudSync';

type SubscriptionFilter = Pick<Subscriber, 'event_token' | 'race_token' | 'device_token'>;

/**
 * The connection's own fields come after the spread filter, so a client cannot override isScreen,
 * guest or disconnect through its arguments.
 */
const messagesOf =
  <Name extends SubscriptionName>(name: Name) =>
  (
    _root: unknown,
    filter: SubscriptionFilter,
    { backend, caller, remoteClient, disconnect }: BackendContext,
  ) =>
    backend.publisher.subscribe(name, {
      ...filter,
      isScreen: caller.isScreen,
      guest: remoteClient,
      disconnect,
    });

export const subscriptionResolvers: Resolvers = {
  Subscription: {
    passingAdded: { subscribe: messagesOf('passingAdded') },
    passingsAdded: { subscribe: messagesOf('passingsAdded') },
    raceUpdated: { subscribe: messagesOf('raceUpdated') },
    raceReset: { subscribe: messagesOf('raceReset') },
    raceDashboardStateUpdated: { subscribe: messagesOf('raceDashboardStateUpdated') },
    eventConfigurationUpdated: { subscribe: messagesOf('eventConfigurationUpdated') },
    localDeviceUpdated: { subscribe: messagesOf('localDeviceUpdated') },
    deviceSpyEvent: { subscribe: messagesOf('deviceSpyEvent') },
    systemNotification: { subscribe: messagesOf('systemNotification') },
    realmChanged: { subscribe: messagesOf('realmChanged') },
    realmUpdated: {
      // The client's arguments are ignored here. The status is computed at the moment of
      // subscribing, so it reflects the state at that time.
      subscribe: (_root, _wanted, { backend, caller, remoteClient, disconnect }) =>
        backend.publisher.subscribe(
          'realmUpdated',
          { isScreen: caller.isScreen, guest: remoteClient, disconnect },
          [syncStatus(backend)],
        ),
    },
  },
};
