/*
 * Shows the menu that belongs to the selected route, next to the navigation rail, and decides when
 * it closes. The route and the open flag come from the shared UI state, which the rail writes.
 * Pointer and focus events go to the hover zones, which the rail also reports to, and these call
 * back `closeDrawer` once the operator has left both. A click on the backdrop or the Escape key
 * closes the menu directly.
 */
import Box from '@mui/material/Box';
import { useEffect, useRef, type ReactNode, type SyntheticEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { uiOperations, useUiState } from '../../tabs/uiState';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyScreen } from '../../ui/LazyScreen';
import { layout } from '../../ui/theme/layout';
import { DrawerPanel } from './DrawerPanel';
import { GroupsMenu } from './GroupsMenu';
import {
  clearHoverZones,
  closeDrawerSoon,
  enterHoverZone,
  keepDrawer,
  leaveHoverZone,
  releaseDrawer,
  setHoverCloseHandler,
} from './hoverZones';
import { isMenuRoute, navigationEntries, railButtonId, type MenuRoute } from './navigation';

interface SideDrawerProps {
  event_token: string;
  company_api_token: string;
}

const CheckpointsMenu = lazyComponent(
  () => import('../../event-design/checkpoints-menu/CheckpointsMenu'),
  'CheckpointsMenu',
);
const ResultsMenu = lazyComponent(() => import('../../results/results-menu/ResultsMenu'), 'ResultsMenu');
const TeamCupsMenu = lazyComponent(() => import('../../results/team-cups-menu/TeamCupsMenu'), 'TeamCupsMenu');
const RacesMenu = lazyComponent(() => import('../../event-design/races-menu/RacesMenu'), 'RacesMenu');
const DevicesMenu = lazyComponent(() => import('../../devices/devices-menu/DevicesMenu'), 'DevicesMenu');
const SegmentsMenu = lazyComponent(
  () => import('../../event-design/segments-menu/SegmentsMenu'),
  'SegmentsMenu',
);
const ParticipantsMenu = lazyComponent(
  () => import('../../participants/participants-menu/ParticipantsMenu'),
  'ParticipantsMenu',
);

/** The code of each menu is loaded when the menu first opens. */
const menus: Record<MenuRoute, (props: SideDrawerProps & { open: boolean }) => ReactNode> = {
  '/checkpoints': ({ event_token }) => <CheckpointsMenu event_token={event_token} />,
  '/devices': (props) => <DevicesMenu {...props} />,
  '/team-cups': ({ event_token }) => <TeamCupsMenu event_token={event_token} />,
  '/races': ({ event_token }) => <RacesMenu event_token={event_token} />,
  '/results': ({ event_token }) => <ResultsMenu event_token={event_token} />,
  '/segments': ({ event_token }) => <SegmentsMenu event_token={event_token} />,
  '/participants': ({ event_token, open }) => <ParticipantsMenu event_token={event_token} open={open} />,
  '/groups': ({ event_token }) => <GroupsMenu event_token={event_token} />,
};

const closeDrawer = () => uiOperations.setDrawerOpen(false);

export function SideDrawer(tokens: SideDrawerProps) {
  const { t } = useTranslation();
  const open = useUiState((ui) => ui.drawerOpen);
  const selectedRoute = useUiState((ui) => ui.selectedRoute);
  const entry = navigationEntries.find(({ route }) => route === selectedRoute);
  // This is falsy both for a route without an entry and for an entry that opens a tab but has no
  // menu. Nothing is rendered in either case.
  const menu = entry && isMenuRoute(entry.route) && menus[entry.route];
  const column = useRef<HTMLDivElement>(null);
  // Whether the operator has just saved a dialog of the menu. React also passes events from these dialogs to the menu.
  const hasJustSaved = useRef(false);
  // A click or a key press clears the flag and a submit sets it. Pressing a submit button fires
  // the click first and the submit second, so the flag ends up true. The next click or key press
  // makes it false again.
  const noteSaving = ({ type }: SyntheticEvent) => {
    hasJustSaved.current = type === 'submit';
  };

  // Opening the drawer from the rail must not count as leaving the rail.
  useEffect(() => {
    clearHoverZones();
    setHoverCloseHandler(closeDrawer);
    // Called without an argument, this takes the handler away, so that the hover zones cannot
    // close a drawer that has been unmounted.
    return () => setHoverCloseHandler();
  }, [open, selectedRoute]);

  useEffect(() => {
    if (!open) return;
    const closeOnEscape = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      // The focus has to be checked before the drawer closes, because closing can move it. It
      // returns to the rail button only if it was inside the menu, so Escape does not pull it away
      // from another part of the page.
      const hadFocus = column.current?.contains(document.activeElement);
      closeDrawer();
      if (hadFocus) document.getElementById(railButtonId(selectedRoute))?.focus();
    };
    window.addEventListener('keydown', closeOnEscape);
    return () => window.removeEventListener('keydown', closeOnEscape);
  }, [open, selectedRoute]);

  // This return has to stay below the effects, since hooks must not be skipped on some renders.
  if (!menu) return null;
  // Only the backdrop depends on `open`. The menu itself stays rendered for the selected route and
  // is told through `open` whether it can be seen. The backdrop starts below the header and to the
  // right of the rail, so both can still be clicked while a menu is open.
  return (
    <>
      {open && (
        <Box
          onClick={closeDrawer}
          // After a dialog is saved, the menu stays open, so that the operator can open another dialog.
          onMouseEnter={() => {
            if (!hasJustSaved.current) releaseDrawer();
          }}
          sx={{
            position: 'fixed',
            inset: 0,
            top: layout.headerHeight,
            left: layout.railWidth,
            zIndex: 1199,
          }}
        />
      )}
      <Box
        ref={column}
        onClickCapture={noteSaving}
        onKeyDownCapture={noteSaving}
        onSubmitCapture={noteSaving}
        // React also calls this when the pointer enters a dialog of the menu. Only the menu itself counts.
        onMouseEnter={({ currentTarget, target }) => {
          if (currentTarget.contains(target as Node)) enterHoverZone('drawer');
        }}
        onMouseLeave={() => leaveHoverZone('drawer')}
        onFocus={keepDrawer}
        onBlur={closeDrawerSoon}
      >
        <DrawerPanel viewName={t(entry.label)}>
          <LazyScreen>{menu({ ...tokens, open })}</LazyScreen>
        </DrawerPanel>
      </Box>
    </>
  );
}
