import type { WorkspaceTabData } from '../../data/reactiveVars';

/**
 * Returns the input of `setActiveTabsData` that stores one value of a tab. The stored layout of a grid does not include
 * its open panel, so the panel does not reappear with the tab.
 */
export function buildActiveTabsDataEntry(key: string, value: unknown, tabId: string): WorkspaceTabData {
  if (key !== 'gridState' || typeof value !== 'object' || value === null) {
    return { tabId, values: { [key]: value } };
  }
  const { preferencePanel: _, ...state } = value as Record<string, unknown>;
  return { tabId, values: { [key]: state } };
}
