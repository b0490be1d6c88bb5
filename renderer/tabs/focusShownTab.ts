import { uiStateVar } from '../data/reactiveVars';

/**
 * Used when the focused element was removed. Without a focus, keyboard navigation would start at the top of the page.
 */
export function focusShownTab(): void {
  document.getElementById(`tab-${uiStateVar().activeTabIndex}`)?.focus();
}
