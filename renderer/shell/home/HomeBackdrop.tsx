/*
 * Paints a fixed decorative layer of two soft glows in theme colours, with a faint 44px grid drawn
 * over them by a pseudo-element. It ignores the pointer, so clicks reach what lies beneath.
 */
import Box from '@mui/material/Box';
import { alpha } from '@mui/material/styles';

const LINE = 'rgba(255, 255, 255, 0.045)';

export function HomeBackdrop() {
  return (
    <Box
      aria-hidden
      sx={{
        position: 'fixed',
        inset: 0,
        pointerEvents: 'none',
        // The callback form gets the theme, so both glows follow the palette.
        background: ({ palette }) => `
          radial-gradient(640px circle at 15% 20%, ${alpha(palette.primary.main, 0.2)}, transparent),
          radial-gradient(720px circle at 85% 85%, ${alpha(palette.secondary.main, 0.16)}, transparent)`,
        '&::after': {
          content: '""',
          position: 'absolute',
          inset: 0,
          filter: 'blur(0.4px)',
          backgroundSize: '44px 44px',
          backgroundImage: `
            linear-gradient(${LINE} 1px, transparent 1px),
            linear-gradient(90deg, ${LINE} 1px, transparent 1px)`,
        },
      }}
    />
  );
}
