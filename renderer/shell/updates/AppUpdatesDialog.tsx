/*
 * Shows the installed version, a chip for a newer release and a chip for the update simulator, and
 * opens the updates dialog from any of them. One open flag serves all three triggers. The presence
 * of the desktop bridge decides which dialog appears, and only the desktop one receives the update
 * state.
 */
import SystemUpdateAlt from '@mui/icons-material/SystemUpdateAlt';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Tooltip from '@mui/material/Tooltip';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AppUpdateState } from '../../../main/bridge/records';
import { desktopBridge } from '../../data/desktopBridge';
import { DesktopAppUpdatesDialog } from './DesktopAppUpdatesDialog';
import { WebAppUpdatesDialog } from './WebAppUpdatesDialog';

export function AppUpdatesDialog({ version, state }: { version: string; state: AppUpdateState | null }) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const [open, close] = [() => setOpen(true), () => setOpen(false)];
  // Serves both as the condition for the chip and as the values for its translated texts. It is
  // null or undefined while no state or no release is known, and then the chip is left out.
  const newer = state?.release && { version: state.release.version };

  // The desktop dialog is mounted only while open, so its own state, such as a failed action,
  // starts afresh each time. The web dialog stays mounted and is told through its open prop.
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, flexShrink: 0 }}>
      {state?.simulator && (
        <Chip size="small" variant="outlined" label={t('Update simulator')} onClick={open} />
      )}
      {newer && (
        <span role="status">
          <Tooltip title={t('Version {{version}} is available', newer)}>
            <Chip
              size="small"
              color="info"
              variant="outlined"
              icon={<SystemUpdateAlt />}
              label={t('{{version}} available', newer)}
              onClick={open}
            />
          </Tooltip>
        </span>
      )}
      <Tooltip title={t('App updates')}>
        <Button
          size="small"
          variant="text"
          onClick={open}
          sx={{
            minWidth: 0,
            px: 0.5,
            py: 0,
            typography: 'caption',
            textTransform: 'none',
            color: 'text.secondary',
          }}
        >
          v{version}
        </Button>
      </Tooltip>
      {desktopBridge ? (
        isOpen && (
          <DesktopAppUpdatesDialog bridge={desktopBridge} version={version} state={state} onClose={close} />
        )
      ) : (
        <WebAppUpdatesDialog version={version} open={isOpen} onClose={close} />
      )}
    </Box>
  );
}
