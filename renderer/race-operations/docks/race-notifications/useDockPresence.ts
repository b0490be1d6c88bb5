/*
 * Keeps the view state of a dock: whether it is minimized, pulsing or dimmed, and where it floats
 * when detached. The collapsed and detached flags and the floating position come from
 * useRaceNotificationsDockState, while minimizing, hovering and the pulse are local. A new alert
 * key changes the local state during rendering, and two timers later end the pulse and minimize
 * the dock. The resulting size is published as CSS lengths.
 */
import { useEffect, useRef, useState } from 'react';
import {
  DOCK_SIZES,
  MINIMIZED_DOCK_HEIGHT,
  useRaceNotificationsDockState,
} from '../../../tabs/raceNotificationsDockState';
import type { Point } from '../../../ui/dialogs/manualDrag';
import { useDimming } from '../../../ui/docks/useDimming';
import type { Size } from '../../../ui/docks/dockPlacement';
import { useCssLength } from '../../../ui/docks/useCssLength';
import { useWindowSize } from '../../../ui/docks/useWindowSize';
import { ATTACHED_LEFT, clampDetachedDockPosition, DETACHED_ANCHOR } from './raceNotificationsModel';

const PULSE_MS = 2200;
const MINIMIZE_AFTER_MS = 90_000;

/** A new alert restores the minimized dock. Without activity, the dock is minimized again. */
export function useDockPresence(alertKey: string) {
  const [{ collapsed, detached, detachedPosition }, change] = useRaceNotificationsDockState();
  const [minimized, setMinimized] = useState(collapsed && !detached);
  const [isHovered, setHovered] = useState(false);
  const [alert, setAlert] = useState({ key: '', isPulsing: false });
  // React allows a state change during rendering if a condition ends the loop, which the key
  // comparison does here. An empty key is ignored, so an alert that goes away and returns with the
  // same key does not pulse again.
  if (alertKey && alertKey !== alert.key) {
    setAlert({ key: alertKey, isPulsing: true });
    setMinimized(false);
  }
  useEffect(() => {
    const timer = setTimeout(() => setAlert((last) => ({ ...last, isPulsing: false })), PULSE_MS);
    return () => clearTimeout(timer);
  }, [alert.key]);

  const lastActivity = useRef(0);
  // This effect must stay above the timer effect. Effects run in order, so after an alert or a
  // restore the timer already reads the new time.
  useEffect(() => {
    lastActivity.current = performance.now();
  }, [alert.key, minimized]);

  const isLeftAlone = collapsed && !detached && !minimized && !isHovered;
  useEffect(() => {
    if (!isLeftAlone) return;
    // The delay counts from the last activity, not from the moment the pointer leaves. If it
    // leaves 30 s after an alert, 60 s remain. After 100 s the delay is negative, and the dock is
    // minimized at once.
    const timer = setTimeout(
      () => setMinimized(true),
      lastActivity.current + MINIMIZE_AFTER_MS - performance.now(),
    );
    return () => clearTimeout(timer);
  }, [isLeftAlone, alert.key]);

  const size = collapsed ? DOCK_SIZES.collapsed : DOCK_SIZES.expanded;
  const windowSize = useWindowSize();
  // The stored position may come from a larger window, so it is clamped on reading as well as on
  // dropping.
  const inWindow = (position: Point) => clampDetachedDockPosition(position, size, windowSize);
  // A detached dock reserves no height, because it no longer occupies the bottom edge.
  usePublishedSize({
    width: size.width + (detached ? DETACHED_ANCHOR.left - ATTACHED_LEFT : 0),
    height: detached ? 0 : minimized ? MINIMIZED_DOCK_HEIGHT : size.height,
  });

  return {
    collapsed,
    detached,
    minimized,
    isPulsing: alert.isPulsing,
    isDimmed: useDimming(isLeftAlone && !alert.isPulsing),
    position: detached ? inWindow(detachedPosition) : undefined,
    setHovered,
    drop: (position: Point) => change({ detachedPosition: inWindow(position) }),
    restore: () => setMinimized(false),
    setCollapsed: (isCollapsed: boolean) => change({ collapsed: isCollapsed }),
    minimize() {
      // Restoring does not touch this flag, so a dock minimized here comes back in its collapsed
      // size.
      change({ collapsed: true });
      setMinimized(true);
    },
    toggleDetached() {
      change({ detached: !detached });
      setMinimized(false);
      // The dock moves away from under the pointer, but the browser sends no pointer event for this.
      setHovered(false);
    },
  };
}

/** The CSS variables prevent the dock from covering the end of a tab or the notices. */
function usePublishedSize({ width, height }: Size): void {
  useCssLength('--tvk-bottom-dock-width', width);
  useCssLength('--tvk-bottom-dock-height', height);
}

export type DockPresence = ReturnType<typeof useDockPresence>;
