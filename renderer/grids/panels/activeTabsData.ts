import type { WorkspaceTabData } from '../../data/reactiveVars';

/**
 * If the value is the layout of a grid, its open panel is not stored, so that the panel is closed when the tab opens
 * again.
 */
export function buildActiveTabsDataEntry(key: string, value: unknown, tabId: string): WorkspaceTabData {
  if (key !== 'gridState' || typeof value !== 'object' || value === null) {
    return { tabId, values: { [key]: value } };
  }
  const { preferencePanel: _, ...state } = value as Record<string, unknown>;
  return { tabId, values: { [key]: state } };
}
