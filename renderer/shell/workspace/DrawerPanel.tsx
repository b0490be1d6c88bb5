/*
 * Shows the side menu of the current view between the icon rail and the main area. Whether it is
 * open comes from the shared UI state, so this component only reacts and has no button of its own.
 * It lies over the content instead of pushing it aside.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useUiState } from '../../tabs/uiState';
import { layout } from '../../ui/theme/layout';

/** A closed menu stays mounted, but pointer and keyboard cannot reach it. */
export function DrawerPanel({ viewName, children }: { viewName: string; children: ReactNode }) {
  const open = useUiState((ui) => ui.drawerOpen);
  // The outer box animates its width while the inner one keeps its full size, so the text is
  // clipped and does not wrap again at each frame. Both use 15% of the window but at least 220
  // pixels: at 1000 pixels wide, 15% would be 150, so 220 applies.
  return (
    <Box
      component="aside"
      aria-label={viewName}
      inert={!open}
      sx={{
        position: 'fixed',
        top: layout.headerHeight,
        bottom: layout.footerHeight,
        left: layout.railWidth,
        // Above the dock at the bottom of the window.
        zIndex: 1202,
        width: open ? '15%' : 0,
        minWidth: open ? 220 : 0,
        opacity: open ? 1 : 0,
        overflow: 'hidden',
        bgcolor: 'custom.drawerBackground',
        boxShadow: open ? 8 : 0,
        transition: 'width 0.5s, min-width 0.5s, opacity 0.5s',
        '@media (prefers-reduced-motion: reduce)': { transition: 'none' },
      }}
    >
      <Box sx={{ width: '15vw', minWidth: 220, height: 1, display: 'flex', flexDirection: 'column' }}>
        <Typography component="h2" variant="subtitle1" noWrap sx={{ px: 2, py: 1.5, fontWeight: 600 }}>
          {viewName}
        </Typography>
        <Box sx={{ flex: 1, minHeight: 0, overflowY: 'auto' }}>{children}</Box>
      </Box>
    </Box>
  );
}
