import { uiStateVar } from '../data/reactiveVars';

/**
 * Call this after the focused element has been removed. Otherwise, keyboard navigation would start at the top of the
 * page.
 */
export function focusShownTab(): void {
  document.getElementById(`tab-${uiStateVar().activeTabIndex}`)?.focus();
}
