import CloudDoneOutlined from '@mui/icons-material/CloudDoneOutlined';
import CloudOffOutlined from '@mui/icons-material/CloudOffOutlined';
import ErrorOutline from '@mui/icons-material/ErrorOutlineOutlined';
import Sync from '@mui/icons-material/Sync';
import Box from '@mui/material/Box';
import { alpha, type Theme } from '@mui/material/styles';
import type { SyncStatusView } from './syncStatusView';

export const syncStatusIcons = {
  sync: Sync,
  done: CloudDoneOutlined,
  off: CloudOffOutlined,
  attention: ErrorOutline,
};

interface SyncStatusChipProps {
  state: SyncStatusView;
  surface: 'tooltip' | 'dialog';
}

export function SyncStatusChip({ state, surface }: SyncStatusChipProps) {
  const Icon = syncStatusIcons[state.icon];
  const color = (theme: Theme) => syncToneColor(theme, state.tone, surface);
  return (
    <Box
      component="span"
      sx={(theme) => ({
        display: 'inline-flex',
        alignItems: 'center',
        gap: 0.75,
        minHeight: 28,
        px: 1.25,
        py: 0.25,
        borderRadius: 4,
        typography: 'body2',
        overflowWrap: 'anywhere',
        color: color(theme),
        bgcolor: alpha(color(theme), 0.14),
      })}
    >
      <Icon fontSize="small" />
      {state.label}
    </Box>
  );
}

export function syncToneColor(
  theme: Theme,
  tone: SyncStatusView['tone'],
  surface: 'footer' | 'tooltip' | 'dialog',
): string {
  if (tone === 'default') {
    return surface === 'footer' ? theme.palette.text.secondary : theme.palette.grey[300];
  }
  return theme.palette[tone][surface === 'tooltip' ? 'light' : 'main'];
}
