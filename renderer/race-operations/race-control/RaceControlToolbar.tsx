import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { GridQuickFilter } from '../../grids/frame/GridQuickFilter';
import { GridToolbar } from '../../grids/frame/GridToolbar';

export function RaceControlToolbar({ children }: { children: ReactNode }) {
  return (
    <GridToolbar>
      {children}
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={600} sx={{ width: 150 }} />
    </GridToolbar>
  );
}
