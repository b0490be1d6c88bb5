/*
 * Shows a participant's change of position as an arrow with a matching colour and text.
 */
import ArrowDownward from '@mui/icons-material/ArrowDownwardRounded';
import ArrowUpward from '@mui/icons-material/ArrowUpwardRounded';
import Remove from '@mui/icons-material/RemoveRounded';
import Box from '@mui/material/Box';
import { positionChangeDisplay } from '../../grids/columns/cellParts';

/** The number of positions gained or lost. */
export function PositionChangeBadge({ value }: { value: unknown }) {
  // positionChangeDisplay interprets the untyped value. If it finds no usable change, nothing is
  // rendered, not even an empty box.
  const { available, delta, display } = positionChangeDisplay(value);
  if (!available) return null;
  // A delta of 2 gives an upward arrow in the success colour, -1 a downward one in the error
  // colour, and 0 a neutral dash.
  const [Icon, color] =
    delta === 0
      ? ([Remove, 'text.secondary'] as const)
      : delta > 0
        ? ([ArrowUpward, 'success.main'] as const)
        : ([ArrowDownward, 'error.main'] as const);
  return (
    <Box
      component="span"
      sx={{ display: 'inline-flex', alignItems: 'center', color, fontSize: '0.75rem', fontWeight: 700 }}
    >
      <Icon sx={{ fontSize: 14 }} />
      {display}
    </Box>
  );
}
