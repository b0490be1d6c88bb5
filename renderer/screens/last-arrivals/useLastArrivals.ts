import { useMemo } from 'react';
import type { LastArrivalsView } from '../../domain/results/screenViews';
import { useActivityRotation } from '../parts/useActivityRotation';
import type { ScreenEntryProps } from '../screenEntry';
import { arrivalsPages, NO_RACE } from './lastArrivalsModel';

export function useLastArrivals(
  { screenConfig, snapshotView }: ScreenEntryProps<LastArrivalsView>,
  { isLowRes = false } = {},
) {
  const pages = useMemo(
    () => arrivalsPages(screenConfig, snapshotView, isLowRes),
    [screenConfig, snapshotView, isLowRes],
  );
  const { key } = useActivityRotation(pages, { startsAtFirst: true });
  return pages.find((page) => page.key === key) ?? pages[0] ?? NO_RACE;
}
