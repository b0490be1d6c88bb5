import { skipToken, useSubscription } from '@apollo/client/react';
import { startTransition } from 'react';
import type { Passing } from '../../domain/generated/records';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { ingestLivePassings } from '../../domain/stores/passingsStore';
import { perfNow, recordPerfMetric } from '../../domain/stores/rendererPerformance';
import { PassingAddedDocument, PassingsAddedDocument } from '../generated/graphql';
import { groupPassingEvents, PASSINGS_BATCH, useBatchQueue } from './batchQueue';
import { useShowPassingNotification } from './passingNotifications';

/** Brings the open event's live passings to the notices, the stores and the views, in batches. */
export function useLivePassings(event_token: string): void {
  const showPassingNotification = useShowPassingNotification();

  const { enqueueMany } = useBatchQueue<Passing>({
    ...PASSINGS_BATCH,
    onFlush: (passings) =>
      measured('passingAddedMainFlush', passings.length, () => {
        showPassingNotification(passings);
        startTransition(() => ingestLivePassings(event_token, passings));
        groupPassingEvents(passings).forEach(emitPassingEvent);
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
            measured('passingAddedMain', passing ? 1 : 0, () => enqueueMany([passing]));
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
            measured('passingsAddedMainBatch', passings.length, () => enqueueMany(passings));
          },
        }
      : skipToken,
  );
}

function measured(key: string, inputSize: number, work: () => void): void {
  const start = perfNow();
  let error = true;
  try {
    work();
    error = false;
  } finally {
    recordPerfMetric({ group: 'subscriptions', key, durationMs: perfNow() - start, inputSize, error });
  }
}
