import { useMemo } from 'react';
import { parseJsonObject } from '../../data/mutationResults';
import type { TrackingRow } from '../../domain/course/trackingLeaders';

export function useTrackingRows(answer: unknown): readonly TrackingRow[] {
  return useMemo(() => parseJsonObject<{ items?: TrackingRow[] }>(answer)?.items ?? [], [answer]);
}
