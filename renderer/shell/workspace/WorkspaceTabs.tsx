/*
 * Renders the tab bar and, below it, one panel for each open tab. The open tabs, their stored data
 * and the active index come from the shared UI state. Switching and closing are handed to the tab
 * guard, so nothing here changes that state directly. Each tab keeps its panel in the list, but
 * the panel is told to have content only while it is selected or holds an unsaved course.
 */
import Box from '@mui/material/Box';
import Tabs, { type TabsActions } from '@mui/material/Tabs';
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { focusShownTab } from '../../tabs/focusShownTab';
import { useUiState } from '../../tabs/uiState';
import { layout } from '../../ui/theme/layout';
import { useTabGuard } from '../exit/TabGuard';
import { hasUnsavedCourse } from '../exit/tabGuardModel';
import { NoOpenTab } from './NoOpenTab';
import { TabPanel } from './TabPanel';
import { WorkspaceTab } from './WorkspaceTab';

interface WorkspaceTabsProps {
  event_token: string;
  company_api_token: string;
}

export function WorkspaceTabs({ event_token, company_api_token }: WorkspaceTabsProps) {
  const { t } = useTranslation();
  const tabs = useUiState((ui) => ui.activeTabs);
  const activeTabsData = useUiState((ui) => ui.activeTabsData);
  const activeTabIndex = useUiState((ui) => ui.activeTabIndex);
  const { switchTab, closeTab, discardedTab } = useTabGuard();
  // The stored index may match no tab, for example '0' when no tab is left. The tab bar then gets
  // `false`, because MUI expects a value that belongs to one of its tabs.
  const isOpen = tabs.some((tab) => tab.tabIndex === activeTabIndex);
  useFocusAfterChange(tabs.length, activeTabIndex);
  const tabBar = useRef<TabsActions>(null);

  return (
    <Box sx={{ flex: 1, minWidth: 0, display: 'flex', flexDirection: 'column' }}>
      <Tabs
        value={isOpen ? activeTabIndex : false}
        onChange={(_event, tabIndex: string) => switchTab(tabIndex)}
        variant="scrollable"
        scrollButtons="auto"
        aria-label={t('Filter tab')}
        action={tabBar}
        // While a large screen opens, the tab library does not notice that the tab bar has scrolled.
        slotProps={{ scroller: { onScrollEnd: () => tabBar.current?.updateScrollButtons() } }}
        sx={{
          position: 'sticky',
          top: layout.headerHeight,
          zIndex: 1001,
          flexShrink: 0,
          height: layout.tabBarHeight,
          pl: `${layout.railWidth}px`,
          bgcolor: 'custom.menuBackground',
          // Leaves space for both arrows.
          '& .MuiTabs-scroller': { scrollPaddingRight: '80px' },
        }}
      >
        {tabs.map((tab) => (
          <WorkspaceTab
            key={tab.tabIndex}
            value={tab.tabIndex}
            tab={tab}
            shown={tab.tabIndex === activeTabIndex}
            onClose={closeTab}
          />
        ))}
      </Tabs>
      {tabs.length === 0 && <NoOpenTab />}
      {tabs.map((tab) => {
        const selected = tab.tabIndex === activeTabIndex;
        // A hidden tab with an unsaved course keeps its content, otherwise the draft would go with
        // the screen. `discardedTab` is compared by identity, so it must be the same object as in
        // `activeTabs` to have an effect.
        const keepsDraft = tab !== discardedTab && hasUnsavedCourse({ activeTabsData }, tab);
        return (
          <TabPanel
            key={tab.tabIndex}
            tab={tab}
            selected={selected}
            hasContent={selected || keepsDraft}
            event_token={event_token}
            company_api_token={company_api_token}
          />
        );
      })}
    </Box>
  );
}

/** Leaving or closing a screen removes the focused element. The selected tab then gets the focus. */
function useFocusAfterChange(tabCount: number, activeTabIndex: string): void {
  // False until the effect has run once, so that mounting the workspace does not pull the focus to
  // a tab.
  const hasChanged = useRef(false);
  useEffect(() => {
    // The focus falls back to the body when the focused element is removed. An element that has
    // the focus by now keeps it.
    if (hasChanged.current && document.activeElement === document.body) focusShownTab();
    hasChanged.current = true;
  }, [tabCount, activeTabIndex]);
}
