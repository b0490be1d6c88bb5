/*
 * Puts the notifications dock together from three hooks: the actions that were read, the chat
 * draft and the dock's own presence. The newest alert links them, since its key tells the presence
 * hook when something new has arrived. A minimized dock shows just its title bar, a collapsed one
 * adds a summary of that alert, and an expanded one shows the list of the chosen view. Clicking
 * the summary leads from the second form to the third.
 */
import ChatIcon from '@mui/icons-material/ChatBubbleOutlineRounded';
import PenaltyIcon from '@mui/icons-material/GavelRounded';
import AlertIcon from '@mui/icons-material/WarningAmberRounded';
import { ToggleButton, ToggleButtonGroup } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DOCK_SIZES } from '../../../tabs/raceNotificationsDockState';
import { FloatingDock } from '../../../ui/docks/FloatingDock';
import { layout } from '../../../ui/theme/layout';
import { ActionList } from './ActionList';
import { AlertSummary } from './AlertSummary';
import { NotificationsTitleBar } from './NotificationsTitleBar';
import {
  ATTACHED_LEFT,
  DETACHED_ANCHOR,
  keyOf,
  latestAlertOf,
  viewOf,
  type RaceNotificationsView,
} from './raceNotificationsModel';
import { TeamChatComposer } from './TeamChatComposer';
import { useDockPresence } from './useDockPresence';
import { useRaceActions } from './useRaceActions';
import { useTeamChat } from './useTeamChat';

/**
 * The labels are translation keys, and the order here is the order of the buttons.
 */
const VIEWS = [
  { view: 'RACE_ALERTS', label: 'Race alerts', Icon: AlertIcon },
  { view: 'PENALTY_AND_BONUS', label: 'Penalty & Bonus', Icon: PenaltyIcon },
  { view: 'TEAM_CHAT', label: 'Team Chat', Icon: ChatIcon },
];

/** Reports from the judges on the course, and race control's chat with them. */
export function RaceNotificationsDock({ eventToken }: { eventToken: string }) {
  const { t } = useTranslation();
  const read = useRaceActions(eventToken);
  // Called here and not in the composer, which unmounts when the dock collapses or the view
  // changes. The draft is therefore not tied to the composer's lifetime.
  const chat = useTeamChat(eventToken);
  const alert = latestAlertOf(read.actions);
  // The key is empty while there is no alert. Race control's own chat messages are not alerts, so
  // sending one does not wake the dock.
  const dock = useDockPresence(alert ? keyOf(alert) : '');
  // Kept outside the expanded part, so that collapsing the dock does not reset the chosen view.
  const [view, setView] = useState<RaceNotificationsView>('RACE_ALERTS');

  function openAlert(): void {
    // `viewOf` returns undefined if there is no alert or its type belongs to no view. The current
    // view then stays.
    setView(viewOf(alert) ?? view);
    dock.setCollapsed(false);
  }

  // The dock is anchored by its bottom edge, hence `top: 'auto'`, and grows upwards. The list has
  // the view as its key, so that switching views mounts a new list instead of reusing the old
  // one's state. The composer is left out if no Pexla device is bound.
  return (
    <FloatingDock
      data-race-notifications-dock
      dockId="pexla-actions-dock"
      label={t('Race Notifications')}
      attachedTo={dock.detached ? undefined : 'bottom'}
      position={dock.position}
      onDrop={dock.drop}
      onHoverChange={dock.setHovered}
      sx={{
        top: 'auto',
        ...(dock.detached ? DETACHED_ANCHOR : { left: ATTACHED_LEFT, bottom: layout.footerHeight }),
        ...(dock.collapsed ? { width: DOCK_SIZES.collapsed.width } : DOCK_SIZES.expanded),
        transition: 'width 220ms ease-in-out',
        // The dock's background stays opaque, so that the workspace does not show through.
        '& > *': { opacity: dock.isDimmed ? 0.58 : 1, transition: 'opacity 220ms ease-in-out' },
      }}
    >
      <NotificationsTitleBar dock={dock} total={read.total} />
      {dock.collapsed && !dock.minimized && (
        <AlertSummary alert={alert} read={read} view={view} isPulsing={dock.isPulsing} onOpen={openAlert} />
      )}
      {!dock.collapsed && (
        <>
          <ViewChoice view={view} onChange={setView} />
          <ActionList key={view} read={read} view={view} isPulsing={dock.isPulsing} />
          {view === 'TEAM_CHAT' && !read.noPexlaDevice && <TeamChatComposer chat={chat} />}
        </>
      )}
    </FloatingDock>
  );
}

/**
 * An exclusive group reports null when the selected button is clicked again. Falling back to the
 * current view keeps one view selected.
 */
function ViewChoice(props: { view: RaceNotificationsView; onChange: (view: RaceNotificationsView) => void }) {
  const { t } = useTranslation();
  return (
    <ToggleButtonGroup
      exclusive
      size="small"
      value={props.view}
      onChange={(_event, chosen: RaceNotificationsView | null) => props.onChange(chosen ?? props.view)}
      sx={{ px: 1 }}
    >
      {VIEWS.map(({ view, label, Icon }) => (
        <ToggleButton
          key={view}
          value={view}
          sx={{ flex: 'auto', gap: 0.5, py: 0.5, fontSize: 12, textTransform: 'none', whiteSpace: 'nowrap' }}
        >
          <Icon sx={{ fontSize: 15 }} />
          {t(label)}
        </ToggleButton>
      ))}
    </ToggleButtonGroup>
  );
}
