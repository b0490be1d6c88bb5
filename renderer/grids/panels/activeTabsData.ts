import type { WorkspaceTabData } from '../../data/reactiveVars';

/**
 * One value of a tab, for `setActiveTabsData`. A grid's layout is stored without its open panel, so that a tab
 * does not come back with it.
 */
export function buildActiveTabsDataEntry(key: string, value: unknown, tabId: string): WorkspaceTabData {
  if (key !== 'gridState' || typeof value !== 'object' || value === null) {
    return { tabId, values: { [key]: value } };
  }
  const { preferencePanel: _, ...state } = value as Record<string, unknown>;
  return { tabId, values: { [key]: state } };
}
