import type { ApolloClient, ObservableQuery } from '@apollo/client';
import type { OperationName } from '../PageClient';
import {
  configurationRefetchGroups,
  mergeChanges,
  normalizeEventConfigurationChange,
  type EventConfigurationChange,
} from './configurationChange';

interface PendingChange {
  change: EventConfigurationChange;
  timer: ReturnType<typeof setTimeout>;
}

const pendingOfClient = new WeakMap<ApolloClient, Map<string, PendingChange>>();

/** Reloads the affected data. Several changes within the delay cause only one reload. */
export function fanOutEventConfigurationChange(client: ApolloClient, message: object, delay = 100): void {
  const received = normalizeEventConfigurationChange(message);
  const { eventToken } = received;
  if (!eventToken) return;

  const pending = pendingOfClient.get(client) ?? new Map<string, PendingChange>();
  pendingOfClient.set(client, pending);
  const earlier = pending.get(eventToken);
  clearTimeout(earlier?.timer);

  const change = mergeChanges(earlier?.change, received);
  const timer = setTimeout(
    () => {
      pending.delete(eventToken);
      refetchAffectedQueries(client, configurationRefetchGroups(change), change).catch(() => {});
    },
    Math.max(0, delay),
  );
  pending.set(eventToken, { change, timer });
}

type ChangedScope = Pick<EventConfigurationChange, 'eventToken' | 'raceTokens' | 'checkpointTokens'>;

/** Skips queries for events, races and checkpoints that the change does not affect. */
export function refetchAffectedQueries(
  client: ApolloClient,
  operations: ReadonlySet<OperationName>,
  scope: ChangedScope,
): Promise<unknown> {
  const stale = (query: ObservableQuery) =>
    operations.has(query.queryName as OperationName) && isAffected(query.variables, scope);
  return client.refetchQueries({ include: 'active', onQueryUpdated: stale });
}

function isAffected(variables: Record<string, unknown>, change: ChangedScope): boolean {
  const event = variables.event_token ?? variables.eventToken;
  const race = variables.race_token ?? variables.raceToken;
  const checkpoint = variables.checkpoint_token ?? variables.checkpointToken;
  return (
    (!event || String(event) === change.eventToken) &&
    isAmong(race, change.raceTokens) &&
    isAmong(checkpoint, change.checkpointTokens)
  );
}

/** A change without tokens affects all records. */
function isAmong(token: unknown, tokens: string[]): boolean {
  return !token || tokens.length === 0 || tokens.includes(String(token));
}
