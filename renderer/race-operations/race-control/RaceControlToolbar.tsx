import type { ReactNode } from 'react';
import { GridQuickFilter } from '../../grids/frame/GridQuickFilter';
import { GridToolbar } from '../../grids/frame/GridToolbar';

export function RaceControlToolbar({ children }: { children: ReactNode }) {
  return (
    <GridToolbar>
      {children}
      <GridQuickFilter
        debounceMs={600}
        sx={{ ml: 'auto', flex: { xs: '1 0 100%', sm: '1 0 150px', md: '0 0 150px' } }}
      />
    </GridToolbar>
  );
}
