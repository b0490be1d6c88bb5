import type { WorkspaceTabData } from '../../data/reactiveVars';

/**
 * Returns the input of `setActiveTabsData` for one value. The layout of a grid is stored without its open panel, which
 * should not reappear with the tab.
 */
export function buildActiveTabsDataEntry(key: string, value: unknown, tabId: string): WorkspaceTabData {
  if (key !== 'gridState' || typeof value !== 'object' || value === null) {
    return { tabId, values: { [key]: value } };
  }
  const { preferencePanel: _, ...state } = value as Record<string, unknown>;
  return { tabId, values: { [key]: state } };
}
