import { InMemoryCache, type FieldPolicy, type Reference, type StoreObject } from '@apollo/client';
import { keepNewerReadModel } from '../domain/contracts/readModels';

type FeedRecord = StoreObject | Reference;

/**
 * Pages of one passings feed become one list, newest first, with the newest copy of each passing.
 * `before` in the request says that the incoming page holds older passings.
 */
const passingsFeed: FieldPolicy<readonly FeedRecord[] | null> = {
  keyArgs: ['event_token', 'race_token', 'checkpoint_token'],
  merge(existing, incoming, { args, readField }) {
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
  },
};

/** No filter and an empty list of filters ask for the same summary. */
const registrationSummary: FieldPolicy = {
  keyArgs: (args: Record<string, unknown> | null) => {
    const filter = Array.isArray(args?.filter) && args.filter.length === 0 ? null : args?.filter;
    return JSON.stringify({ event_token: args?.event_token ?? null, filter: filter ?? null });
  },
  merge: false,
};

/**
 * Answers can overtake each other: an older read model never replaces a newer one. `existingData` is there after a
 * refetch too, when the ordinary existing value is withheld.
 */
const newestReadModel: FieldPolicy<unknown> = {
  merge: (_, incoming, { existingData }) => keepNewerReadModel(existingData, incoming),
};

interface ProgressPage {
  items?: readonly { participant_token?: string | null }[] | null;
}

/**
 * The live standing of a race is read again and again. Rows that did not change stay the same records, so that no
 * screen has to touch them.
 */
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

/** The one cache of the page's GraphQL clients. */
export const graphqlCache = createGraphqlCache();

const FORGET_MS = 60_000;

// It also remembers the rows of every list that it has answered, long after the list was replaced. A grid that is read
// again every few seconds would fill the memory within a race day.
setInterval(() => graphqlCache.gc({ resetResultCache: true }), FORGET_MS);
