import { Box, CircularProgress, Typography } from '@mui/material';

interface RefreshingIndicatorProps {
  active?: boolean;
  label?: string;
  details?: string | null;
}

export function RefreshingIndicator({
  active = false,
  label = 'Refreshing data...',
  details = null,
}: RefreshingIndicatorProps) {
  if (!active) return null;
  return (
    <Box
      role="status"
      aria-live="polite"
      sx={{ display: 'flex', alignItems: 'center', gap: 1, whiteSpace: 'nowrap', color: 'text.secondary' }}
    >
      <CircularProgress size={14} color="inherit" />
      <Typography variant="caption" noWrap>
        {label}
      </Typography>
      {details && (
        <Typography variant="caption" noWrap>
          {details}
        </Typography>
      )}
    </Box>
  );
}
