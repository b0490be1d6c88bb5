import type { SvgIconComponent } from '@mui/icons-material';
import Box, { type BoxProps } from '@mui/material/Box';
import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import type { ReactNode } from 'react';

interface DockTitleBarProps extends BoxProps {
  /** Clicks on these buttons do not start a drag. */
  buttons: ReactNode;
}

export function DockTitleBar({ buttons, children, sx, ...bar }: DockTitleBarProps) {
  return (
    <Box
      data-dock-handle
      sx={[row, { gap: 1, pl: 1.25, pr: 0.5, py: 0.5 }, ...[sx ?? false].flat()]}
      {...bar}
    >
      {children}
      <Box
        className="draggable-cancel"
        onClick={(event) => event.stopPropagation()}
        sx={{ ...row, ml: 'auto' }}
      >
        {buttons}
      </Box>
    </Box>
  );
}

const row = { display: 'flex', alignItems: 'center', flexShrink: 0 };

interface DockButtonProps extends IconButtonProps {
  label: string;
  icon: SvgIconComponent;
}

export function DockButton({ label, icon: Icon, ...button }: DockButtonProps) {
  return (
    <Tooltip title={label}>
      <IconButton size="small" {...button}>
        <Icon sx={{ fontSize: 18 }} />
      </IconButton>
    </Tooltip>
  );
}
