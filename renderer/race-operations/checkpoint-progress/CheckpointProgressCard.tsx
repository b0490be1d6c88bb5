import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { CheckpointProgressLine } from './CheckpointProgressLine';

interface CheckpointProgressCardProps {
  checkpointRows?: readonly CheckpointProgressRow[];
  loading?: boolean;
  /** On wide screens the card is exactly so high, in pixels, and its list scrolls. */
  maxHeight?: number | null;
}

/** The race's splits in the order of the course. */
export function CheckpointProgressCard({
  checkpointRows = [],
  loading = false,
  maxHeight = null,
}: CheckpointProgressCardProps) {
  const { t } = useTranslation();
  return (
    <Box
      sx={{
        boxSizing: 'border-box',
        height: { md: maxHeight ?? undefined },
        overflow: 'auto',
        px: 2,
        py: 1,
        bgcolor: 'custom.menuBackground',
        border: 1,
        borderColor: 'divider',
        borderRadius: 3,
      }}
    >
      {checkpointRows.length === 0 ? (
        <Typography sx={{ color: 'text.secondary', py: 1 }}>
          {t(loading ? 'Loading checkpoint progress...' : 'No checkpoint progress available')}
        </Typography>
      ) : (
        <Box component="ul" sx={{ m: 0, p: 0, listStyle: 'none' }}>
          {checkpointRows.map((row) => (
            <CheckpointProgressLine key={row.id} row={row} />
          ))}
        </Box>
      )}
    </Box>
  );
}
