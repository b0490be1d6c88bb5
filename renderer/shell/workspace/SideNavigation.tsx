/*
 * Draws the fixed rail with a button for each navigation entry. A click works out the next route
 * and drawer state, writes both to the shared UI state and then opens the tab of the entry, if it
 * has one. SideDrawer reads the same state to show the menu, and both report pointer and focus to
 * the same hover zones, so that moving from one to the other does not close the drawer.
 */
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Tooltip from '@mui/material/Tooltip';
import { useTranslation } from 'react-i18next';
import { uiStateVar } from '../../data/reactiveVars';
import { uiOperations, useUiState } from '../../tabs/uiState';
import { layout } from '../../ui/theme/layout';
import { closeDrawerSoon, enterHoverZone, keepDrawer, leaveHoverZone } from './hoverZones';
import {
  drawerAfterClick,
  isMenuRoute,
  navigationEntries,
  railButtonId,
  type NavigationEntry,
} from './navigation';

export function SideNavigation({ disabled = false }: { disabled?: boolean }) {
  const { t } = useTranslation();
  // The selected route may still be set after the drawer has closed, so it counts here only while
  // the drawer is open.
  const openRoute = useUiState((ui) => (ui.drawerOpen ? ui.selectedRoute : ''));

  function openEntry(entry: NavigationEntry): void {
    // The state is read at the time of the click and not taken from the last render. Route and
    // drawer change in one operation, so that no render sees the new route with the old drawer
    // state.
    const { drawerOpen, selectedRoute } = drawerAfterClick(uiStateVar(), entry.route);
    uiOperations.setRouteAndDrawer(selectedRoute, drawerOpen);
    entry.openTab?.(t);
  }

  // In React, focus and blur events bubble, so these handlers on the nav element also cover its
  // buttons.
  return (
    <Box
      component="nav"
      aria-label={t('Event areas')}
      onMouseEnter={() => enterHoverZone('sidebar')}
      onMouseLeave={() => leaveHoverZone('sidebar')}
      onFocus={keepDrawer}
      onBlur={closeDrawerSoon}
      sx={{
        position: 'fixed',
        left: 0,
        top: `calc(${layout.headerHeight} - 4px)`,
        bottom: layout.footerHeight,
        width: layout.railWidth,
        zIndex: 1202,
        pt: '4px',
        display: 'flex',
        flexDirection: 'column',
        overflowY: 'auto',
        bgcolor: 'custom.sideMenuBackground',
        opacity: disabled ? 0.52 : 1,
      }}
    >
      {navigationEntries.map((entry) => (
        <RailButton
          key={entry.route}
          entry={entry}
          disabled={disabled}
          highlighted={!disabled && entry.route === openRoute}
          onClick={() => openEntry(entry)}
        />
      ))}
    </Box>
  );
}

interface RailButtonProps {
  entry: NavigationEntry;
  disabled: boolean;
  highlighted: boolean;
  onClick: () => void;
}

function RailButton({
  entry: { route, label, icon: Icon },
  disabled,
  highlighted,
  onClick,
}: RailButtonProps) {
  const { t } = useTranslation();
  // A button that opens a tab gets no aria-expanded, because it has nothing to expand. The
  // automatic top margin moves the settings button to the bottom end of the rail. SideDrawer finds
  // the button by its id when it gives the focus back.
  const button = (
    <ButtonBase
      id={railButtonId(route)}
      aria-label={t(label)}
      aria-expanded={isMenuRoute(route) ? highlighted : undefined}
      disabled={disabled}
      onClick={onClick}
      sx={{
        flexShrink: 0,
        height: 48,
        mt: route === '/settings' ? 'auto' : 0,
        borderLeft: '2px solid transparent',
        color: 'text.secondary',
        '&:hover': { color: 'text.primary' },
        '&.Mui-focusVisible': { outlineOffset: -3 },
        ...(highlighted && {
          bgcolor: 'custom.drawerBackground',
          borderColor: 'custom.activeIcon',
          color: 'custom.activeIcon',
        }),
      }}
    >
      <Icon />
    </ButtonBase>
  );
  // A disabled button fires no pointer events, so a tooltip around it would not work.
  if (disabled) return button;
  return (
    // The heading of the open menu shows the same text.
    <Tooltip title={highlighted ? '' : t(label)} placement="right" arrow>
      {button}
    </Tooltip>
  );
}
