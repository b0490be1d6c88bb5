/*
 * Renders the header's menu button and the popup list of actions for the open event.
 * usePeekingMenu owns the open state and the timer that closes a menu nobody asked for, and
 * useLeaveEvent supplies the guarded ways out of the event. Choosing an entry closes the menu and
 * then runs its action. The sign-out question is rendered beside the popup rather than inside it,
 * so it can be shown after the menu has closed.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import CloseRounded from '@mui/icons-material/CloseRounded';
import HelpOutline from '@mui/icons-material/HelpOutlineOutlined';
import Logout from '@mui/icons-material/LogoutOutlined';
import MenuRounded from '@mui/icons-material/MenuRounded';
import PlayCircle from '@mui/icons-material/PlayCircleOutlined';
import SwapHoriz from '@mui/icons-material/SwapHorizOutlined';
import Tv from '@mui/icons-material/TvOutlined';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import ClickAwayListener from '@mui/material/ClickAwayListener';
import Divider from '@mui/material/Divider';
import Grow from '@mui/material/Grow';
import IconButton from '@mui/material/IconButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import MenuItem from '@mui/material/MenuItem';
import MenuList from '@mui/material/MenuList';
import Paper from '@mui/material/Paper';
import Popper from '@mui/material/Popper';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useRef, type KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { useRaceSimulationActions } from '../../data/simulation/RaceSimulationProvider';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { settings } from '../../settings';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { useLeaveEvent } from './useLeaveEvent';
import { usePeekingMenu } from './usePeekingMenu';

interface QuickActionsMenuProps {
  eventToken: string | undefined;
  eventStatus: string | undefined;
  /**
   * Without this callback the entry for screens is left out of the menu.
   */
  onOpenScreenManager?: () => void;
}

interface QuickAction {
  /**
   * A translation key, translated when the entry is drawn. It is also the React key, so two
   * entries must not share a label.
   */
  label: string;
  icon: SvgIconComponent;
  run: () => void;
  /** Already translated. */
  tooltip?: string;
  /**
   * Greys out the entry and makes a click on it do nothing. The tooltip still appears and can give
   * the reason.
   */
  disabled?: boolean;
}

/** The menu opens briefly when an event opens. */
export function QuickActionsMenu({ eventToken, eventStatus, onOpenScreenManager }: QuickActionsMenuProps) {
  const { t } = useTranslation();
  const button = useRef<HTMLButtonElement>(null);
  // A new token makes the menu peek again. byOperator feeds autoFocusItem, so a menu that opened
  // by itself does not pull the keyboard focus away from the page.
  const { open, byOperator, toggle, keepOpen, close } = usePeekingMenu(eventToken);
  // selectEvent and signOut only start the questions. The event is left once those are answered,
  // and signOutQuestion holds the props of the final dialog.
  const { selectEvent, signOut, signOutQuestion } = useLeaveEvent();
  const { openDialog } = useRaceSimulationActions();
  // Only this exact status blocks the simulation. With an undefined status the entry stays
  // enabled.
  const isPublished = eventStatus === EVENT_STATUS.PUBLISHED;

  // The list is rebuilt on each render, so it follows the current status, language and callbacks.
  // Array order is display order.
  const actions: QuickAction[] = [
    {
      label: 'Simulate',
      icon: PlayCircle,
      run: openDialog,
      tooltip: isPublished ? t('Simulations not available for PUBLISHED events') : t('Race simulation'),
      disabled: isPublished,
    },
    ...(onOpenScreenManager ? [{ label: 'Screens & kiosks', icon: Tv, run: onOpenScreenManager }] : []),
    { label: 'Select Event', icon: SwapHoriz, run: selectEvent },
    { label: 'Get Help', icon: HelpOutline, run: () => window.open(settings.helpUrl, '_blank', 'noopener') },
    { label: 'Sign out', icon: Logout, run: signOut },
  ];

  // Attached to the box around both the button and the popup. React passes events from a portal up
  // through the component tree, so Escape pressed on an entry arrives here as well.
  function closeOnEscape(event: KeyboardEvent): void {
    if (event.key !== 'Escape') return;
    close();
    // The focused entry disappears with the menu, so focus goes back to the button. Otherwise a
    // keyboard user would lose their place.
    button.current?.focus();
  }

  // ClickAwayListener also follows the component tree, so a click inside the portalled popup does
  // not count as a click away. The tooltips need a z-index above the popup's (1502 over 1501), or
  // the menu would cover them.
  return (
    <>
      <ClickAwayListener onClickAway={close}>
        <Box onKeyDown={closeOnEscape}>
          <IconButton
            ref={button}
            onClick={toggle}
            aria-label={t(open ? 'Close menu' : 'Open menu')}
            aria-haspopup="menu"
            aria-expanded={open}
          >
            {open ? <CloseRounded /> : <MenuRounded />}
          </IconButton>
          <Popper
            open={open}
            anchorEl={() => button.current!}
            placement="bottom-end"
            transition
            popperOptions={{ strategy: 'fixed' }}
            modifiers={[{ name: 'offset', options: { offset: [0, 8] } }]}
            sx={{ zIndex: 1501 }}
          >
            {({ TransitionProps }) => (
              <Grow {...TransitionProps} timeout={200} style={{ transformOrigin: 'right top' }}>
                <Paper
                  elevation={8}
                  onMouseMove={keepOpen}
                  sx={{ minWidth: 272, bgcolor: 'custom.menuBackground' }}
                >
                  <Box sx={{ display: 'flex', justifyContent: 'space-between', px: 2, py: 1.25 }}>
                    <Typography variant="body2" sx={{ color: 'text.secondary' }}>
                      {t('Quick actions')}
                    </Typography>
                    <Chip size="small" variant="outlined" label="TVK" />
                  </Box>
                  <Divider />
                  <MenuList
                    autoFocusItem={byOperator}
                    aria-label={t('Quick actions')}
                    onKeyDown={(event) => event.key === 'Tab' && close()}
                  >
                    {actions.map(({ label, icon: Icon, run, tooltip, disabled }) => (
                      <MenuItem
                        key={label}
                        disabled={disabled}
                        // A disabled menu item needs pointer events to show the tooltip that explains why it is
                        // disabled.
                        sx={{ '&.Mui-disabled': { pointerEvents: 'auto' } }}
                        onClick={() => {
                          // The style above gives disabled entries their pointer events back, so
                          // clicks do arrive here and have to be dropped by hand.
                          if (disabled) return;
                          // Closing comes first, so the menu is not left open over a dialog that
                          // the action brings up.
                          close();
                          run();
                        }}
                      >
                        <Tooltip
                          describeChild
                          title={tooltip}
                          placement="left"
                          slotProps={{ popper: { sx: { zIndex: 1502 } } }}
                        >
                          <Box sx={{ display: 'flex', alignItems: 'center', flex: 1 }}>
                            <ListItemIcon>
                              <Icon fontSize="small" />
                            </ListItemIcon>
                            {t(label)}
                          </Box>
                        </Tooltip>
                      </MenuItem>
                    ))}
                  </MenuList>
                </Paper>
              </Grow>
            )}
          </Popper>
        </Box>
      </ClickAwayListener>
      <ConfirmationDialog
        {...signOutQuestion}
        title={t('SIGN_OUT_CONFIRM_TITLE')}
        description={t('SIGN_OUT_CONFIRM_MESSAGE')}
      />
    </>
  );
}
