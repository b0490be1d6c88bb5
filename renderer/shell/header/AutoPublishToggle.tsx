/*
 * Shows the header pill that turns automatic publication on or off, with a panel of switches for
 * the single kinds below it. The outer component decides whether anything appears; the inner one
 * combines useAutoPublish, which supplies settings and saving state, with useHoverPanel, which
 * supplies the open state. A flip in the pill or the panel derives new settings from the current
 * ones and hands them to change. The values returned by the hooks then flow down to both parts as
 * props.
 */
import ExpandMore from '@mui/icons-material/ExpandMore';
import Sync from '@mui/icons-material/Sync';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import CircularProgress from '@mui/material/CircularProgress';
import ClickAwayListener from '@mui/material/ClickAwayListener';
import Fade from '@mui/material/Fade';
import Popper from '@mui/material/Popper';
import { keyframes } from '@mui/material/styles';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import { useState, type FocusEvent } from 'react';
import { useTranslation } from 'react-i18next';
import {
  switchAutoPublication,
  switchPublicationKind,
  type StoredAutoUpdate,
} from '../../data/publication/publication';
import { isDesktopApp } from '../../data/runMode';
import { AutoPublishPanel } from './AutoPublishPanel';
import { useAutoPublish } from './useAutoPublish';
import { useHoverPanel } from './useHoverPanel';

interface AutoPublishToggleProps {
  eventToken: string | undefined;
  eventStatus: string | undefined;
  publicationAutoUpdate: StoredAutoUpdate;
}

/** Automatic publication runs in the local backend, so the web build does not offer it. */
export function AutoPublishToggle({
  eventToken,
  eventStatus,
  publicationAutoUpdate,
}: AutoPublishToggleProps) {
  // This test sits outside AutoPublishControl because hooks may not follow an early return. It
  // also means the control has a token for as long as it is mounted, and loses its local state
  // when the event stops being published.
  if (!isDesktopApp || !eventToken || eventStatus !== 'PUBLISHED') return null;
  return <AutoPublishControl eventToken={eventToken} stored={publicationAutoUpdate} />;
}

interface AutoPublishControlProps {
  eventToken: string;
  stored: StoredAutoUpdate;
}

function AutoPublishControl({ eventToken, stored }: AutoPublishControlProps) {
  const { settings, active, saving, change } = useAutoPublish(eventToken, stored);
  const panel = useHoverPanel(active);
  // Kept in state instead of a ref object, so that the element's arrival causes a render and the
  // Popper receives its anchor.
  const [pill, setPill] = useState<HTMLElement | null>(null);

  function turn(enabled: boolean): void {
    // Asks for the panel to open on switching on and to close on switching off, without waiting
    // for the save.
    panel.request(enabled);
    void change(switchAutoPublication(settings, enabled));
  }

  /** While a setting is being saved, its switch is disabled and loses the focus. This must not close the panel. */
  function leaveByFocus({ relatedTarget }: FocusEvent): void {
    // relatedTarget is the element about to receive the focus, and null when there is none. Moving
    // between two controls inside the Box calls leave as well, but the focus event that follows
    // calls enter again.
    if (relatedTarget) panel.leave();
  }

  // The Popper is a child of the Box that holds the hover and focus handlers, so moving from pill
  // to panel stays within one area. disablePortal also keeps the panel next to the pill in the DOM
  // and thus in tab order, while the 'fixed' strategy positions it against the viewport. Clicks
  // anywhere outside the Box request closing.
  return (
    <ClickAwayListener onClickAway={() => panel.request(false)}>
      <Box onMouseEnter={panel.enter} onFocus={panel.enter} onMouseLeave={panel.leave} onBlur={leaveByFocus}>
        <AutoPublishPill
          ref={setPill}
          active={active}
          saving={saving}
          open={panel.open}
          onToggle={panel.toggle}
          onTurn={turn}
        />
        <Popper
          open={panel.open}
          anchorEl={pill}
          placement="bottom-start"
          disablePortal
          transition
          popperOptions={{ strategy: 'fixed' }}
          modifiers={[{ name: 'offset', options: { offset: [0, 8] } }]}
          sx={{ zIndex: 'tooltip' }}
        >
          {({ TransitionProps }) => (
            <Fade {...TransitionProps} timeout={150}>
              <div>
                <AutoPublishPanel
                  settings={settings}
                  active={active}
                  disabled={saving}
                  onSwitch={(kind, on) => void change(switchPublicationKind(settings, kind, on))}
                />
              </div>
            </Fade>
          )}
        </Popper>
      </Box>
    </ClickAwayListener>
  );
}

/**
 * A green ring that grows to 12px while fading out. The pill gives no repeat count, so it plays
 * once when active becomes true, or on mount if it already is.
 */
const glow = keyframes`
  0% { box-shadow: 0 0 0 0 rgba(0, 200, 83, 0.7); }
  100% { box-shadow: 0 0 0 12px rgba(0, 200, 83, 0); }
`;

interface AutoPublishPillProps {
  /**
   * Receives the outer Box of the pill, so the panel lines up with the whole pill and not with the
   * inner button.
   */
  ref: (element: HTMLElement | null) => void;
  active: boolean;
  saving: boolean;
  open: boolean;
  onToggle: () => void;
  onTurn: (enabled: boolean) => void;
}

/**
 * The click handler sits on the outer Box, so the icon, text and arrow all toggle the panel. The
 * inner button has no handler of its own: it adds keyboard access, and its click bubbles up to the
 * Box.
 */
function AutoPublishPill({ ref, active, saving, open, onToggle, onTurn }: AutoPublishPillProps) {
  const { t } = useTranslation();
  // The wrapper around the switch stops click propagation, since flipping the switch would
  // otherwise toggle the panel as well and work against the request made in turn. While saving, a
  // spinner takes the switch's place, so no second flip can start. An empty tooltip title displays
  // nothing, which leaves the hint to the inactive state.
  return (
    <Tooltip title={active ? '' : t('Enable automatic publication updates')}>
      <Box
        ref={ref}
        onClick={onToggle}
        sx={{
          display: 'flex',
          alignItems: 'center',
          height: 32,
          pl: 1,
          borderRadius: 4,
          border: 1,
          borderColor: active ? 'success.main' : 'text.secondary',
          cursor: active ? 'pointer' : 'default',
          whiteSpace: 'nowrap',
          animation: active ? `${glow} 1600ms` : 'none',
          '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
        }}
      >
        <ButtonBase
          disabled={!active}
          aria-expanded={open}
          sx={{ gap: 0.75, typography: 'body2', borderRadius: 1 }}
        >
          <Sync fontSize="small" sx={{ color: active ? 'success.main' : 'text.secondary' }} />
          {t('Auto publish')}
        </ButtonBase>
        <Box onClick={(event) => event.stopPropagation()} sx={{ display: 'flex', mx: 0.5 }}>
          {saving ? (
            <CircularProgress size={16} color="inherit" sx={{ m: 0.5 }} />
          ) : (
            <Switch
              size="small"
              checked={active}
              slotProps={{ input: { 'aria-label': t('Auto publish') } }}
              onChange={(_event, checked) => onTurn(checked)}
            />
          )}
        </Box>
        {active && (
          <ExpandMore
            fontSize="small"
            sx={{ mr: 0.5, transition: 'transform 150ms', transform: open ? 'rotate(180deg)' : 'none' }}
          />
        )}
      </Box>
    </Tooltip>
  );
}
