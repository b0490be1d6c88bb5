/*
 * Builds styles for a glow and a pulse that runs twice; a CSS variable carries the scale into the
 * keyframes.
 */
import { alpha } from '@mui/material/styles';

export function alertGlow(color: string, scale: number) {
  return {
    '--alert-beat-scale': scale,
    boxShadow: `0 0 10px ${alpha(color, 0.7)}`,
    animation: 'latest-alert-beat 1.1s ease-in-out 2',
    '@keyframes latest-alert-beat': { '45%': { transform: 'scale(var(--alert-beat-scale))' } },
  };
}
