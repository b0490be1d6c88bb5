import { useMemo } from 'react';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import type { TrackingRow } from '../../domain/course/trackingLeaders';

/** Parses the progress rows of a JSON response. */
export function useTrackingRows(answer: unknown): readonly TrackingRow[] {
  return useMemo(() => parseJsonAnswer<{ items?: TrackingRow[] }>(answer)?.items ?? [], [answer]);
}
