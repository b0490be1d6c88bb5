/*
 * Turns the changing status of a read model into start and finish notices, and polls while a
 * rebuild is in progress. A ref remembers whether a start was reported, and the status effect and
 * the closing cleanup both consult and clear it, so that a rebuild is not finished twice.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { READ_MODEL_REFRESH_STATUSES } from '../../domain/contracts/readModels';
import {
  reportLocalRecalculationFinished,
  reportLocalRecalculationStarted,
} from '../live/eventDataPreparation';

const POLL_MS = 1_500;

interface Recalculation {
  eventToken: string;
  status: string | null;
  error: string | null;
  state: { startPolling: (intervalMs: number) => void; stopPolling: () => void };
  onReady: () => unknown;
}

export function useRecalculation({ eventToken, status, error, state, onReady }: Recalculation): void {
  const wasRecalculating = useRef(false);
  const isRebuilding = READ_MODEL_REFRESH_STATUSES.includes(status);
  const latest = useRef({ error, onReady });
  // Layout effects run before the effects below, so those read the newest values without running
  // again whenever the caller passes a new callback.
  useLayoutEffect(() => {
    latest.current = { error, onReady };
  });

  const { startPolling, stopPolling } = state;
  useEffect(() => {
    if (!isRebuilding) return undefined;
    startPolling(POLL_MS);
    return stopPolling;
  }, [isRebuilding, startPolling, stopPolling]);

  useEffect(() => {
    if (isRebuilding) {
      if (!wasRecalculating.current) {
        reportLocalRecalculationStarted({ eventToken, stage: 'action_recalculating' });
      }
      wasRecalculating.current = true;
    } else if (status === 'ready') {
      // Reported even if no rebuild was seen here, for example when the first status is already
      // ready. `onReady` does need a preceding rebuild. A status that matches no branch leaves the
      // flag unchanged.
      reportLocalRecalculationFinished({ eventToken, stage: 'action_ready' });
      if (wasRecalculating.current) latest.current.onReady();
      wasRecalculating.current = false;
    } else if (status === 'failed' && wasRecalculating.current) {
      wasRecalculating.current = false;
      const failure = { status: 'failed', error: latest.current.error } as const;
      reportLocalRecalculationFinished({ eventToken, stage: 'action_recalculating', ...failure });
    }
  }, [eventToken, isRebuilding, status]);

  // If the view closes during a recalculation, its notice would otherwise stay open.
  useEffect(
    () => () => {
      // Also runs when `eventToken` changes, still with the old token. As the flag is cleared
      // first, a rebuild that continues is then reported as started for the new event.
      if (!wasRecalculating.current) return;
      wasRecalculating.current = false;
      reportLocalRecalculationFinished({ eventToken, stage: 'action_reprocess_queued' });
    },
    [eventToken],
  );
}
