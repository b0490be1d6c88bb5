import Box from '@mui/material/Box';
import Skeleton from '@mui/material/Skeleton';

export function MenuLoadingPlaceholder() {
  return (
    <Box sx={{ px: 2 }}>
      <Skeleton height={40} />
      <Skeleton height={40} />
    </Box>
  );
}
