import { Box } from '@mui/material';
import type { ReactNode } from 'react';

export function GridToolbar({ children }: { children: ReactNode }) {
  return (
    <Box
      sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1, minHeight: 50, px: 1, py: 0.75 }}
    >
      {children}
    </Box>
  );
}
