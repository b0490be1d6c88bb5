import { uiStateVar } from '../data/reactiveVars';

/**
 * Moves the focus to the visible tab. Call this after the focused element has been removed. Otherwise, keyboard
 * navigation would start at the top of the page.
 */
export function focusShownTab(): void {
  document.getElementById(`tab-${uiStateVar().activeTabIndex}`)?.focus();
}
