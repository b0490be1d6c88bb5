import { useMemo } from 'react';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import type { TrackingRow } from '../../domain/course/trackingLeaders';

/** The rows of progress in a JSON answer of the backend. */
export function useTrackingRows(answer: unknown): readonly TrackingRow[] {
  return useMemo(() => parseJsonAnswer<{ items?: TrackingRow[] }>(answer)?.items ?? [], [answer]);
}
