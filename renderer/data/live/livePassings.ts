import { skipToken, useSubscription } from '@apollo/client/react';
import { startTransition } from 'react';
import type { Passing } from '../../domain/generated/records';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { clearPassingsStore, ingestLivePassings } from '../../domain/stores/passingsStore';
import { clearRaceResultsStores } from '../../domain/stores/raceStores';
import { measured } from '../../domain/stores/rendererPerformance';
import { clearPassingsFeedCursors } from '../event/passingsFeed';
import { PassingAddedDocument, PassingsAddedDocument, RaceResetDocument } from '../generated/graphql';
import { groupPassingEvents, PASSINGS_BATCH, useBatchQueue } from './batchQueue';
import { notifyLivePassings, notifyReset } from './liveEvents';

interface LivePassingsOptions {
  event_token: string;
  name: 'Main' | 'Screen';
  /** Called before the stores and the views are updated. */
  onBatch?: (passings: Passing[]) => void;
}

/** Delivers an event's live passings and resets to the stores and the views. */
export function useLivePassings({ event_token, name, onBatch }: LivePassingsOptions): void {
  const { enqueueMany, flush } = useBatchQueue<Passing>({
    ...PASSINGS_BATCH,
    onFlush: (passings) =>
      measure(`passingAdded${name}Flush`, passings.length, () => {
        onBatch?.(passings);
        notifyLivePassings(passings);
        distributePassings(event_token, passings, 'local');
      }),
  });

  // Thousands of passings would fill the client cache, and nothing reads them from there.
  const options = { variables: { event_token }, ignoreResults: true, fetchPolicy: 'no-cache' } as const;
  useSubscription(
    PassingAddedDocument,
    event_token
      ? {
          ...options,
          onData: ({ data }) => {
            const passing = data.data?.passingAdded;
            measure(`passingAdded${name}`, passing ? 1 : 0, () => enqueueMany([passing]));
          },
        }
      : skipToken,
  );
  useSubscription(
    PassingsAddedDocument,
    event_token
      ? {
          ...options,
          onData: ({ data }) => {
            const passings = data.data?.passingsAdded?.passings ?? [];
            // An empty batch means that a large file was imported.
            if (passings.length === 0) emitPassingEvent({ source: 'local', event_token });
            measure(`passingsAdded${name}Batch`, passings.length, () => enqueueMany(passings));
          },
        }
      : skipToken,
  );
  useSubscription(
    RaceResetDocument,
    event_token
      ? {
          ...options,
          onData: ({ data }) => {
            // The waiting passings are older than the reset and must not be added after it.
            flush();
            const race_token = data.data?.raceReset?.race_token ?? null;
            clearPassingStores(event_token, race_token);
            notifyReset(event_token, race_token);
          },
        }
      : skipToken,
  );
}

export function distributePassings(
  event_token: string,
  passings: Passing[],
  source: 'local' | 'cloud',
): void {
  startTransition(() => ingestLivePassings(event_token, passings));
  for (const event of groupPassingEvents(passings)) emitPassingEvent({ ...event, source });
}

/** If some passings of the race still exist, the open feeds reload them. */
export function clearPassingStores(event_token: string, race_token: string | null): void {
  clearPassingsFeedCursors();
  // Clears the whole event, because the store of a single race would permanently reject its cleared passings.
  clearPassingsStore(event_token);
  clearRaceResultsStores(event_token, race_token);
}

function measure(key: string, inputSize: number, work: () => void): void {
  measured({ group: 'subscriptions', key, inputSize }, work);
}
