import { uiStateVar } from '../data/reactiveVars';

/** The keyboard goes on from the tab that is shown: what it was on has gone. */
export function focusShownTab(): void {
  document.getElementById(`tab-${uiStateVar().activeTabIndex}`)?.focus();
}
