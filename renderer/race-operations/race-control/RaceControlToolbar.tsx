import { Box } from '@mui/material';
import type { ReactNode } from 'react';
import { GridQuickFilter } from '../../grids/GridQuickFilter';
import { GridToolbar } from '../../grids/GridToolbar';

interface RaceControlToolbarProps {
  /** The operator's controls. */
  leftContent?: ReactNode;
  quickFilterDebounceMs?: number;
}

/** What the operator works with during a race, and the search. */
export function RaceControlToolbar({ leftContent, quickFilterDebounceMs }: RaceControlToolbarProps) {
  return (
    <GridToolbar>
      {leftContent}
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={quickFilterDebounceMs} sx={{ width: 150 }} />
    </GridToolbar>
  );
}
