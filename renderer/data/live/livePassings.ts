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
import { tellLivePassings, tellReset } from './liveNews';

interface LivePassingsOptions {
  event_token: string;
  /** Names the page in the speed figures. */
  name: 'Main' | 'Screen';
  /** Gets each batch before the stores and the views do. */
  onBatch?: (passings: Passing[]) => void;
}

/** Brings an event's live passings, in batches, and its resets to the stores and the views. */
export function useLivePassings({ event_token, name, onBatch }: LivePassingsOptions): void {
  const { enqueueMany, flush } = useBatchQueue<Passing>({
    ...PASSINGS_BATCH,
    onFlush: (passings) =>
      measure(`passingAdded${name}Flush`, passings.length, () => {
        onBatch?.(passings);
        tellLivePassings(passings);
        spreadPassings(event_token, passings, 'local');
      }),
  });

  // Thousands of passings would crowd the client cache, and nobody reads them there.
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
            // An empty batch stands for the readings of a large file: the views read what they show of them.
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
            // What still waits is from before the reset and would come back after it.
            flush();
            const race_token = data.data?.raceReset?.race_token ?? null;
            forgetPassings(event_token, race_token);
            tellReset(event_token, race_token);
          },
        }
      : skipToken,
  );
}

/** Brings a batch of live passings to the event's store and to the views. */
export function spreadPassings(event_token: string, passings: Passing[], source: 'local' | 'cloud'): void {
  startTransition(() => ingestLivePassings(event_token, passings));
  for (const event of groupPassingEvents(passings)) emitPassingEvent({ ...event, source });
}

/** Some passings of the race may be left: the open feeds read them again. */
export function forgetPassings(event_token: string, race_token: string | null): void {
  clearPassingsFeedCursors();
  // The store of one race would refuse for good what it has dropped.
  clearPassingsStore(event_token);
  clearRaceResultsStores(event_token, race_token);
}

function measure(key: string, inputSize: number, work: () => void): void {
  measured({ group: 'subscriptions', key, inputSize }, work);
}
