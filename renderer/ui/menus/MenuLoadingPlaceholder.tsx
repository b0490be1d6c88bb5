import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';

/** Stands in a side menu until its list is there. */
export function MenuLoadingPlaceholder() {
  return (
    <Box sx={{ px: 2 }}>
      <Skeleton height={40} />
      <Skeleton height={40} />
    </Box>
  );
}
