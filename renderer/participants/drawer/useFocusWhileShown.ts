import { useEffect, useRef } from 'react';
import { focusShownTab } from '../../tabs/focusShownTab';

/** Focuses the panel when it opens, and restores the previous focus when it closes. */
export function useFocusWhileShown(participantToken: string | null) {
  const panel = useRef<HTMLElement>(null);
  useEffect(() => {
    const element = panel.current;
    if (!participantToken || !element) return undefined;
    const before = document.activeElement;
    element.focus({ preventScroll: true });
    const stopRestoring = restoreLostFocus(element);
    return () => {
      stopRestoring();
      if (!element.contains(document.activeElement)) return;
      if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
      else focusShownTab();
    };
  }, [participantToken]);
  return panel;
}

/** A button that is disabled by its own click loses the focus. Escape would then not close the panel. */
function restoreLostFocus(panel: HTMLElement): () => void {
  const restore = ({ target, relatedTarget }: FocusEvent) => {
    const isLost = !relatedTarget && (target as HTMLElement).matches(':disabled');
    if (isLost) panel.focus({ preventScroll: true });
  };
  panel.addEventListener('focusout', restore);
  return () => panel.removeEventListener('focusout', restore);
}
