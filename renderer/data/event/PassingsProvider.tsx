/*
 * Shares the passings of one event with the screens below the provider and loads them only on
 * demand. Screens that need the full list register as consumers. The first registration makes the
 * provider create and start a feed, which fills the store, and the last release stops it. Screens
 * read the store directly through usePassingsScope, while the actions combine changes to the store
 * with requests to the feed. Screens may also read without registering, in which case they see
 * whatever the store holds.
 */
import { useApolloClient } from '@apollo/client/react';
import { createContext, useCallback, useContext, useEffect, useMemo, useState, type ReactNode } from 'react';
import type { Passing } from '../../domain/generated/records';
import { sanitizeConsumerName } from '../../domain/results/resultRows';
import { inferHookConsumerName } from '../../domain/stores/consumerName';
import {
  getPassingsStore,
  type EventPassingsStore,
  type PassingScope,
} from '../../domain/stores/passingsStore';
import { perfNow, recordPerfMetric } from '../../domain/stores/rendererPerformance';
import { useDeferredSnapshot } from '../../domain/stores/useDeferredSnapshot';
import { useStoreSnapshot } from '../../domain/stores/useStoreSnapshot';
import { PassingsFeed } from './passingsFeed';

type PassingsResult = Promise<Passing[] | null>;

/** The requests return null while no screen needs all passings. */
type PassingsActions = {
  eventToken: string | null;
  refreshFromCursor: (cursor?: string) => PassingsResult;
  refreshAllPassings: () => PassingsResult;
  removePassingsLocally: (passingTokens: readonly string[]) => PassingsResult;
  updatePassingsStatusLocally: (passingTokens: readonly string[], status: string) => void;
};

type PassingsContextValue = {
  store: EventPassingsStore;
  actions: PassingsActions;
  registerFullPassingsConsumer: () => () => void;
};

const PassingsContext = createContext<PassingsContextValue | null>(null);

/** Loads an event's passings only while a screen needs all of them. */
export function PassingsProvider({
  event_token,
  children,
}: {
  event_token?: string | null;
  children: ReactNode;
}) {
  // An empty token becomes null, so that it counts as no event.
  const eventToken = event_token || null;
  const store = getPassingsStore(eventToken);
  // Kept as state besides the registration in the store, because the provider must render again to
  // start or stop the feed.
  const [consumerCount, setConsumerCount] = useState(0);

  // Changes only with the store. The effects of registered screens then run again, which releases
  // them from the old store and registers them with the new one.
  const registerFullPassingsConsumer = useCallback(() => {
    const release = store.registerFullPassingsConsumer();
    // Makes the release safe to repeat: a second call would otherwise lower the count twice and
    // stop the feed while another screen still needs it.
    let isRegistered = true;
    setConsumerCount((count) => count + 1);
    return () => {
      if (!isRegistered) return;
      isRegistered = false;
      release();
      setConsumerCount((count) => count - 1);
    };
  }, [store]);

  const actions = usePassingsFeed({ eventToken, store, enabled: consumerCount > 0 });
  // Keeps the context value the same object between renders, so that consumers do not render again
  // without a change.
  const value = useMemo(
    () => ({ store, actions, registerFullPassingsConsumer }),
    [store, actions, registerFullPassingsConsumer],
  );
  return <PassingsContext value={value}>{children}</PassingsContext>;
}

function usePassingsFeed({
  eventToken,
  store,
  limit = null,
  enabled = true,
}: {
  eventToken: string | null;
  store: EventPassingsStore;
  limit?: number | null;
  enabled?: boolean;
}): PassingsActions {
  const client = useApolloClient();
  // Only created here and started in the effect below, because rendering must stay free of side
  // effects. A new client, event, store or limit leads to a new feed.
  const feed = useMemo(
    () => (enabled && eventToken ? new PassingsFeed(client, eventToken, store, limit) : null),
    [client, enabled, eventToken, store, limit],
  );
  useEffect(() => {
    feed?.start();
    return () => feed?.stop();
  }, [feed]);

  return useMemo(() => {
    // Being async, it returns a promise even without a feed, so callers can await it in both
    // cases.
    const refreshAllPassings = async () => (feed ? feed.refreshAllPassings() : null);
    return {
      eventToken,
      refreshFromCursor: async (cursor) => (feed ? feed.refreshFromCursor(cursor) : null),
      refreshAllPassings,
      removePassingsLocally: (passingTokens) => {
        // The passings disappear at once, before the full reload has been answered.
        store.removePassings(passingTokens);
        return refreshAllPassings();
      },
      updatePassingsStatusLocally: (passingTokens, status) => {
        // The status is held in two fields, which must change together.
        const change = { status, passing_status: status };
        store.updatePassings(passingTokens, (passing) => ({ ...passing, ...change }));
      },
    };
  }, [eventToken, feed, store]);
}

function usePassingsContext(caller: string): PassingsContextValue {
  const context = useContext(PassingsContext);
  if (!context) throw new Error(`${caller} must be used within PassingsProvider`);
  return context;
}

export function usePassingsActions(): PassingsActions {
  return usePassingsContext('usePassingsActions').actions;
}

/**
 * One shared array, so that a disabled screen gets the same object in each render and its memos
 * and effects do not run again.
 */
const NO_PASSINGS: Passing[] = [];

interface ScopeOptions {
  enabled?: boolean;
  consumerName?: string;
  registerFullConsumer?: boolean;
  /** Minimum time between updates of the list, because each update copies the list. */
  delayMs?: number;
}

/**
 * Returns the passings of the event, or only those of a race or checkpoint. The counts always cover the whole event.
 */
export function usePassingsScope(
  scope?: PassingScope | null,
  { enabled = true, consumerName, registerFullConsumer = true, delayMs = 0 }: ScopeOptions = {},
) {
  const { store, actions, registerFullPassingsConsumer } = usePassingsContext('usePassingsScope');
  // Taken apart into strings, so that a caller may pass a new scope object in each render without
  // causing the list to be resolved again.
  const { raceToken = null, checkpointToken = null } = scope ?? {};
  const consumerKey = useConsumerKey(consumerName, raceToken, checkpointToken);

  useEffect(() => {
    // A disabled hook does not count as a consumer and so does not keep the feed running.
    if (!enabled || !registerFullConsumer) return undefined;
    const release = registerFullPassingsConsumer();
    recordConsumer(`mount:${consumerKey}`, 1);
    return () => {
      release();
      recordConsumer(`unmount:${consumerKey}`, 0);
    };
  }, [enabled, registerFullConsumer, registerFullPassingsConsumer, consumerKey]);

  const { summary, loading, isRefreshing, isCatchupLoading, error } = useStoreSnapshot(store);
  // Serves only as the trigger for copying the list. The counts below come from the immediate
  // summary, so they can be ahead of the list by up to the delay.
  const listed = useDeferredSnapshot(summary, delayMs);
  const passings = useMemo(
    () => (enabled ? resolveScope(store, { raceToken, checkpointToken }, consumerKey) : NO_PASSINGS),
    // The summary is a new object whenever the passings have changed.
    // eslint-disable-next-line react-hooks/exhaustive-deps
    [listed, enabled, store, raceToken, checkpointToken, consumerKey],
  );

  return {
    ...actions,
    passings,
    eventSummary: summary,
    loading: enabled && loading,
    isRefreshing: enabled && isRefreshing,
    isCatchupLoading: enabled && isCatchupLoading,
    error: enabled ? error : null,
  };
}

function useConsumerKey(
  consumerName: string | undefined,
  raceToken: string | null,
  checkpointToken: string | null,
): string {
  const name = useMemo(
    () => (consumerName ? sanitizeConsumerName(consumerName) : inferHookConsumerName('usePassingsScope')),
    [consumerName],
  );
  // For race A and checkpoint B this gives "race:A|checkpoint:B", for no scope just "event".
  const scopeLabel =
    (raceToken ? `race:${raceToken}` : 'event') + (checkpointToken ? `|checkpoint:${checkpointToken}` : '');
  return `${name}|${sanitizeConsumerName(scopeLabel)}`;
}

/**
 * The output size tells the two events apart: 1 for a mount, 0 for an unmount. Nothing is timed,
 * so the duration is 0.
 */
function recordConsumer(key: string, outputSize: number): void {
  recordPerfMetric({ group: 'passingsConsumer', key, durationMs: 0, inputSize: 1, outputSize });
}

function resolveScope(store: EventPassingsStore, scope: PassingScope, consumerKey: string): Passing[] {
  const start = perfNow();
  const passings = store.getPassingsByScope(scope);
  const run = { durationMs: perfNow() - start, inputSize: passings.length, outputSize: passings.length };
  // Recorded twice: once under a common key for the total cost, once under the consumer's key to
  // show which screen causes it.
  recordPerfMetric({ group: 'passingsScope', key: 'resolveScope', ...run });
  recordPerfMetric({ group: 'passingsScopeByConsumer', key: `resolve:${consumerKey}`, ...run });
  return passings;
}
