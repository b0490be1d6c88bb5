/*
 * Shows one line of text that is cut off with an ellipsis until the pointer enters. Then the
 * hidden width is measured, and if there is some, two copies of the text slide to the left in an
 * endless animation. Leaving resets the measurement and thereby restores the plain text.
 */
import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';
import { useState } from 'react';

const GAP = 24;
const PIXELS_PER_SECOND = 28;
const MIN_PASS_SECONDS = 8;

/**
 * The distance is read from a CSS variable, so the same keyframes serve texts of any length.
 */
const slide = keyframes`to { transform: translateX(var(--distance)); }`;
const fadingEdges = 'linear-gradient(to right, transparent, #000 14px, #000 calc(100% - 14px), transparent)';

/** Text that does not fit is truncated, and scrolls while the pointer is over it. */
export function MarqueeText({ text }: { text: string }) {
  // In pixels. Measured when the pointer enters.
  const [overflow, setOverflow] = useState(0);
  // Both measured widths are rounded to whole pixels, so a difference of 1 may be rounding alone.
  const isSliding = overflow > 1;
  const distance = overflow + GAP;
  // An overflow of 60 gives a distance of 84, which would take 3 seconds and is slowed down to 8.
  // An overflow of 296 gives 320 and takes about 11.4 seconds.
  const seconds = Math.max(MIN_PASS_SECONDS, distance / PIXELS_PER_SECOND);
  return (
    <Box
      onMouseEnter={({ currentTarget }) => setOverflow(currentTarget.scrollWidth - currentTarget.clientWidth)}
      onMouseLeave={() => setOverflow(0)}
      sx={{
        flex: 1,
        minWidth: 0,
        overflow: 'hidden',
        whiteSpace: 'nowrap',
        ...(isSliding ? { maskImage: fadingEdges } : { textOverflow: 'ellipsis' }),
      }}
    >
      {isSliding ? (
        <Box
          sx={{
            display: 'flex',
            gap: `${GAP}px`,
            '--distance': `-${distance}px`,
            animation: `${slide} ${seconds}s linear infinite`,
          }}
        >
          <span>{text}</span>
          <span aria-hidden>{text}</span>
        </Box>
      ) : (
        text
      )}
    </Box>
  );
}
