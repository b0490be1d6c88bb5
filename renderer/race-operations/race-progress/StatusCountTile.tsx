import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';

interface StatusCountTileProps {
  label: string;
  count: number;
  percent: number;
  color: string;
}

export function StatusCountTile({ label, count, percent, color }: StatusCountTileProps) {
  return (
    <Box role="group" aria-label={label} sx={{ flex: 1, minWidth: 0, textAlign: 'center', py: 0.25 }}>
      <Typography
        variant="caption"
        noWrap
        sx={{ display: 'block', color: 'text.secondary', textTransform: 'uppercase', letterSpacing: 0.6 }}
      >
        {label}
      </Typography>
      <Typography
        sx={{
          color,
          fontSize: '2rem',
          fontWeight: 700,
          lineHeight: 1.15,
          fontVariantNumeric: 'tabular-nums',
        }}
      >
        {count}
      </Typography>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>{`${percent}%`}</Typography>
    </Box>
  );
}
