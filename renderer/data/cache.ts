import {
  InMemoryCache,
  type FieldMergeFunction,
  type FieldPolicy,
  type Reference,
  type StoreObject,
} from '@apollo/client';
import { keepNewerReadModel } from '../domain/contracts/readModels';

type FeedRecord = StoreObject | Reference;

/** Merges the pages of a passings feed, newest first. If the request has `before`, the incoming page is older. */
const mergePassingsFeed: FieldMergeFunction<readonly FeedRecord[] | null> = (
  existing,
  incoming,
  { args, readField },
) => {
  const stored = existing ?? [];
  const arrived = Array.isArray(incoming) ? (incoming as readonly FeedRecord[]) : [];
  if (stored.length === 0) return arrived;

  const joined = args?.before ? [...stored, ...arrived] : [...arrived, ...stored];
  const seen = new Set<unknown>();
  return joined.filter((record) => {
    const token = readField('passing_token', record);
    if (!token || seen.has(token)) return false;
    seen.add(token);
    return true;
  });
};

const passingsFeed: FieldPolicy<readonly FeedRecord[] | null> = {
  keyArgs: ['event_token', 'race_token', 'checkpoint_token'],
  merge: mergePassingsFeed,
};

/** An empty list of filters gives the same summary as no filter. */
const registrationSummary: FieldPolicy = {
  keyArgs: (args: Record<string, unknown> | null) => {
    const filter = Array.isArray(args?.filter) && args.filter.length === 0 ? null : args?.filter;
    return JSON.stringify({ event_token: args?.event_token ?? null, filter: filter ?? null });
  },
  merge: false,
};

/**
 * Responses can arrive out of order, so an older read model never replaces a newer one. `existingData` is also set
 * after a refetch, when `existing` is not.
 */
const newestReadModel: FieldPolicy<unknown> = {
  merge: (_, incoming, { existingData }) => keepNewerReadModel(existingData, incoming),
};

interface ProgressPage {
  items?: readonly { participant_token?: string | null }[] | null;
}

/** The live standings are refetched often. Unchanged rows keep their objects, so that they are not rendered again. */
const raceProgress: FieldPolicy<ProgressPage | null> = {
  merge(_, incoming, { existingData }) {
    const newest = keepNewerReadModel(existingData as ProgressPage | null | undefined, incoming);
    if (newest !== incoming || !incoming?.items) return newest ?? null;

    const { items: old } = (existingData ?? {}) as ProgressPage;
    const known = new Map(old?.map((row) => [row.participant_token, row]));
    const items = incoming.items.map((row) => {
      const same = known.get(row.participant_token);
      return same && JSON.stringify(same) === JSON.stringify(row) ? same : row;
    });
    return { ...incoming, items };
  },
};

export function createGraphqlCache(): InMemoryCache {
  return new InMemoryCache({
    typePolicies: {
      Query: {
        fields: {
          getPassingsFeed: passingsFeed,
          getClassicalRaceProgress: raceProgress,
          getRaceDashboardCompactState: newestReadModel,
          getParticipantsRegistrationSummary: registrationSummary,
        },
      },
    },
  });
}

export const graphqlCache = createGraphqlCache();

const GC_INTERVAL_MS = 60_000;

// The cache also remembers the rows of replaced lists. A grid that reloads every few seconds would fill the memory
// within a race day.
setInterval(() => graphqlCache.gc({ resetResultCache: true }), GC_INTERVAL_MS);
