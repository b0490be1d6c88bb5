/*
 * Renders one tab of the tab bar with its icon, a shortened label with the full text as tooltip,
 * and a cross. Both the cross and the Delete key hand the tab to `onClose`, and the caller decides
 * whether it really closes.
 */
import CloseRounded from '@mui/icons-material/CloseRounded';
import Box from '@mui/material/Box';
import Tab, { type TabProps } from '@mui/material/Tab';
import Tooltip from '@mui/material/Tooltip';
import type { KeyboardEvent, MouseEvent } from 'react';
import type { WorkspaceTab as OpenTab } from '../../data/reactiveVars';
import { tabIcon } from '../../tabs/areaIcons';
import { layout } from '../../ui/theme/layout';

interface WorkspaceTabProps extends TabProps {
  tab: OpenTab;
  /**
   * Affects only the colour of the icons. The background follows the selected state of the Tab
   * component.
   */
  shown: boolean;
  onClose: (tab: OpenTab) => void;
}

/** The Delete key closes the tab. */
export function WorkspaceTab({ tab, shown, onClose, ...tabProps }: WorkspaceTabProps) {
  const Icon = tabIcon(tab.tabType);
  const iconColor = shown ? 'custom.tabActiveIcons' : 'custom.tabInactiveIcons';

  function closeOnClick(event: MouseEvent): void {
    // The cross lies inside the tab, so without this the same click would also select the tab that
    // is being closed.
    event.stopPropagation();
    onClose(tab);
  }

  function closeOnDelete(event: KeyboardEvent): void {
    // Other keys are left alone and bubble on, so the arrow keys still move between the tabs.
    if (event.key === 'Delete') onClose(tab);
  }

  // The own attributes follow the spread and win over those passed in. The ids match those in
  // TabPanel: index 2 gives `tab-2` and `tab-panel-2`, which refer to each other.
  return (
    <Tab
      {...tabProps}
      id={`tab-${tab.tabIndex}`}
      aria-controls={`tab-panel-${tab.tabIndex}`}
      aria-keyshortcuts="Delete"
      onKeyDown={closeOnDelete}
      sx={{
        minHeight: layout.tabBarHeight,
        height: layout.tabBarHeight,
        px: 1.5,
        textTransform: 'none',
        '&.Mui-focusVisible': { outlineOffset: -3 },
        '&.Mui-selected': { bgcolor: 'custom.tabBackground' },
      }}
      label={
        <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
          <Icon fontSize="small" sx={{ color: iconColor }} />
          <Tooltip title={tab.tabLabel} placement="bottom">
            <Box
              component="span"
              sx={{ maxWidth: 170, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}
            >
              {tab.tabLabel}
            </Box>
          </Tooltip>
          <CloseRounded
            sx={{ fontSize: 18, color: iconColor, borderRadius: 1, '&:hover': { color: 'text.primary' } }}
            onClick={closeOnClick}
          />
        </Box>
      }
    />
  );
}
