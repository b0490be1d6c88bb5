/*
 * Unfolds a pill shortly after it becomes visible or the event changes, and folds it again after a
 * quiet period or a press outside it. The caller must attach the `pill` ref, since presses are
 * judged by whether they fall inside that element.
 */
import { useCallback, useEffect, useRef, useState } from 'react';

const FIRST_EXPANSION = 120;
const TIME_EXPANDED = 4200;

/** State of a small control that expands for a few seconds when an event is opened. */
export function usePillExpansion(visible: boolean, eventToken: string | undefined) {
  const pill = useRef<HTMLDivElement>(null);
  const [expanded, setExpanded] = useState(false);
  // The number itself is not used. Changing it reruns the effect below and so restarts the
  // countdown.
  const [lastUse, setLastUse] = useState(0);

  useEffect(() => {
    if (!visible) return;
    // The short delay lets the folded pill appear first.
    const timer = setTimeout(() => setExpanded(true), FIRST_EXPANSION);
    return () => clearTimeout(timer);
  }, [visible, eventToken]);

  useEffect(() => {
    if (!expanded) return;
    const collapse = () => setExpanded(false);
    const collapseOutside = (event: Event) => {
      // Without an attached element, every press counts as outside.
      if (!pill.current?.contains(event.target as Node)) collapse();
    };
    // Counts from the last use: a use after 3000 ms moves the folding to 7200 ms.
    const timer = setTimeout(collapse, TIME_EXPANDED);
    document.addEventListener('mousedown', collapseOutside);
    document.addEventListener('touchstart', collapseOutside, { passive: true });
    return () => {
      clearTimeout(timer);
      document.removeEventListener('mousedown', collapseOutside);
      document.removeEventListener('touchstart', collapseOutside);
    };
  }, [expanded, lastUse]);

  return {
    pill,
    expanded,
    setExpanded,
    /** Keeps the control expanded for a few more seconds. */
    markUse: useCallback(() => setLastUse((count) => count + 1), []),
  };
}
