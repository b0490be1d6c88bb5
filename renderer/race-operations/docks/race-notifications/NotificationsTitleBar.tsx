/*
 * Renders the dock's title bar: the bell, the translated title with the total, a "New" chip and
 * the buttons that move or resize the dock. It holds no state; the flags come from `dock`, and
 * clicks go back through that object's methods, which leads to the next render.
 */
import ExpandIcon from '@mui/icons-material/ExpandLessRounded';
import CollapseIcon from '@mui/icons-material/ExpandMoreRounded';
import MinimizeIcon from '@mui/icons-material/MinimizeRounded';
import BellIcon from '@mui/icons-material/NotificationsRounded';
import DetachIcon from '@mui/icons-material/OpenInNewRounded';
import AttachIcon from '@mui/icons-material/VerticalAlignBottomRounded';
import { Chip, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { DockButton, DockTitleBar } from '../../../ui/docks/DockTitleBar';
import type { DockPresence } from './useDockPresence';

export function NotificationsTitleBar({ dock, total }: { dock: DockPresence; total: number }) {
  const { t } = useTranslation();
  const { collapsed, detached, minimized } = dock;
  // Minimizing is offered only while the dock is attached and not yet minimized. The last button
  // calls `restore` on a minimized dock, and otherwise flips `collapsed`.
  const buttons = (
    <>
      <DockButton
        label={t(detached ? 'Attach to footer' : 'Detach')}
        icon={detached ? AttachIcon : DetachIcon}
        onClick={dock.toggleDetached}
      />
      {!detached && !minimized && (
        <DockButton label={t('Minimize')} icon={MinimizeIcon} onClick={dock.minimize} />
      )}
      <DockButton
        label={t(collapsed ? 'Expand' : 'Collapse')}
        icon={collapsed ? ExpandIcon : CollapseIcon}
        onClick={minimized ? dock.restore : () => dock.setCollapsed(!collapsed)}
      />
    </>
  );
  // A click on the bar itself also restores the dock, and the pointer cursor hints at this only
  // while it is minimized.
  return (
    <DockTitleBar buttons={buttons} onClick={dock.restore} sx={minimized ? { cursor: 'pointer' } : undefined}>
      <BellIcon sx={{ fontSize: 18, color: 'custom.accent' }} />
      <Typography variant="body2" noWrap sx={{ fontWeight: 700 }}>
        {t('Race Notifications')} ({total})
      </Typography>
      <Chip size="small" color="primary" label={t('New')} sx={{ height: 16, fontSize: 10 }} />
    </DockTitleBar>
  );
}
