/*
 * Holds one tab's content in a scrollable panel that stays in the page while another tab is
 * selected. The content itself is mounted only when `hasContent` is true. TabMemoryProvider sits
 * outside that condition, so what it stores outlives the content and is lost with the panel. The
 * scroll position is kept in a ref for the same reason.
 */
import Box from '@mui/material/Box';
import { memo, useLayoutEffect, useRef } from 'react';
import type { WorkspaceTab } from '../../data/reactiveVars';
import { TabMemoryProvider } from '../../tabs/tabMemory';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { layout } from '../../ui/theme/layout';
import { TabContent } from './TabContent';

interface TabPanelProps {
  tab: WorkspaceTab;
  selected: boolean;
  /** True for the selected tab, and for a tab with an unsaved course. */
  hasContent: boolean;
  event_token: string;
  company_api_token: string;
}

/**
 * The navigation rail has a fixed position and takes up no space in the layout, so the panel has
 * to leave room for it.
 */
const besideRail = { ml: `${layout.railWidth}px` };
/** Leaves space for the dock below the content and for the race clocks beside it. */
const scrolledSpace = {
  p: 2,
  pr: `${layout.clocksTabWidth}px`,
  pb: `calc(16px + ${layout.bottomDockHeight})`,
  scrollbarGutter: 'stable',
};
/**
 * An entry replaces the default spacing as a whole and is not merged with `scrolledSpace`. It is
 * spread after `overflow: 'auto'`, which is how the course designer turns scrolling off.
 */
const spaceOfType: Record<string, object> = {
  [TAB_TYPE.COURSE_DESIGNER]: { ...besideRail, overflow: 'hidden' },
  [TAB_TYPE.RACE_DASHBOARD]: { ...besideRail, scrollbarGutter: 'stable' },
  [TAB_TYPE.TT_RACE_DASHBOARD]: { ...besideRail, scrollbarGutter: 'stable' },
  [TAB_TYPE.EVENT_SETTINGS]: { ...besideRail, p: 2 },
  // Keeps a focused field clear of the toolbar at the bottom.
  [TAB_TYPE.EDIT_PARTICIPANT]: { ...besideRail, p: 2, scrollPaddingBottom: 112 },
};

export const TabPanel = memo(function TabPanel({
  tab: { tabIndex, tabId, tabType, tabProps },
  selected,
  hasContent,
  event_token,
  company_api_token,
}: TabPanelProps) {
  const panel = useRef<HTMLElement>(null);
  const scrollTop = useRef(0);
  useLayoutEffect(() => {
    // A hidden panel has no layout box and loses its scroll position. If it was scrolled to 400,
    // that value is put back when it is selected again, before the browser paints, so no jump can
    // be seen.
    if (selected) panel.current!.scrollTop = scrollTop.current;
  }, [selected]);

  return (
    <Box
      ref={panel}
      role="tabpanel"
      id={`tab-panel-${tabIndex}`}
      aria-labelledby={`tab-${tabIndex}`}
      hidden={!selected}
      onScroll={({ target, currentTarget }) => {
        // Scrolling in an element inside the panel does not count, nor does a scroll event of a
        // hidden panel, which could overwrite the stored position.
        if (selected && target === currentTarget) scrollTop.current = currentTarget.scrollTop;
      }}
      sx={{
        flex: 1,
        minHeight: 0,
        overflow: 'auto',
        scrollPaddingBottom: `calc(16px + ${layout.bottomDockHeight})`,
        ...(spaceOfType[tabType] ?? { ...besideRail, ...scrolledSpace }),
        '&[hidden]': { display: 'none' },
      }}
    >
      <TabMemoryProvider>
        {hasContent && (
          <TabContent
            event_token={event_token}
            company_api_token={company_api_token}
            tabId={tabId}
            tabType={tabType}
            tabProps={tabProps}
          />
        )}
      </TabMemoryProvider>
    </Box>
  );
});
