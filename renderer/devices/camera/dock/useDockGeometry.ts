/*
 * Gathers what the race videos dock depends on and passes it to the geometry model on each render.
 * The layout starts from browser storage and is written back with each change, while the window,
 * the drawer, the content and the notifications dock are measured live. The caller gets the
 * geometry together with the layout, its setter and the ref that feeds the content height back in.
 */
import { useTheme } from '@mui/material/styles';
import { useEffect, useState } from 'react';
import { useDockInteraction } from '../../../domain/stores/dockInteraction';
import { measureDrawer } from '../../../participants/drawer/participantDrawerModel';
import { useParticipantDrawer } from '../../../participants/drawer/ParticipantDrawerProvider';
import type { Size } from '../../../ui/docks/dockPlacement';
import { useMeasuredSize } from '../../../ui/docks/useMeasuredSize';
import { useWindowSize } from '../../../ui/docks/useWindowSize';
import {
  computeRaceVideosDockGeometry,
  readRaceVideosLayout,
  storeRaceVideosLayout,
  type RaceVideosLayout,
} from './raceVideosDockModel';

const BORDERS = 2;

/** Attach `contentRef` to the element that contains the dock's whole content. */
export function useDockGeometry(minimized: boolean) {
  // The function itself is passed, so storage is read only on the first render.
  const [layout, setLayout] = useState(readRaceVideosLayout);
  const window = useWindowSize();
  const { drawerOpen, preferredWidth } = useParticipantDrawer();
  const { xl } = useTheme().breakpoints.values;
  const [content, contentRef] = useMeasuredSize({ width: 0, height: 0 });

  function changeLayout(changes: Partial<RaceVideosLayout>): void {
    const changed = { ...layout, ...changes };
    setLayout(changed);
    storeRaceVideosLayout(changed);
  }

  // A content height of 0 stays 0 without the borders, because the model takes 0 as not measured
  // and uses its fallback height.
  const geometry = computeRaceVideosDockGeometry({
    layout,
    minimized,
    window,
    drawerWidth: drawerOpen ? measureDrawer(preferredWidth, window.width, xl).width : 0,
    notificationsDock: useNotificationsDockPlace(window),
    contentHeight: content.height && content.height + BORDERS,
  });
  return { ...geometry, layout, changeLayout, contentRef };
}

/**
 * Returns null until the observer has reported for the first time.
 */
function useNotificationsDockPlace(window: Size): DOMRect | null {
  const [place, setPlace] = useState<DOMRect | null>(null);
  const { isDragging } = useDockInteraction();
  useEffect(() => {
    const dock = document.querySelector('[data-race-notifications-dock]');
    if (!dock) return;
    // A ResizeObserver reports once when it starts observing, then only on size changes, not on
    // movement. The effect therefore starts a new one when the window or the dragging state
    // changes, to read the position again.
    const observer = new ResizeObserver(() => setPlace(dock.getBoundingClientRect()));
    observer.observe(dock);
    return () => observer.disconnect();
  }, [window, isDragging]);
  return place;
}
