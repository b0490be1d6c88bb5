import Box from '@mui/material/Box';
import Tooltip from '@mui/material/Tooltip';
import type { ReactElement } from 'react';

/** The tooltip also appears on keyboard focus. */
export function FooterIcon({ text, children }: { text: string; children: ReactElement }) {
  return (
    <Tooltip title={text}>
      <Box component="span" role="img" tabIndex={0} aria-label={text} sx={{ display: 'flex' }}>
        {children}
      </Box>
    </Tooltip>
  );
}
