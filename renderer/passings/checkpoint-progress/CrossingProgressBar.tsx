import Box from '@mui/material/Box';
import { alpha, useTheme } from '@mui/material/styles';

interface CrossingProgressBarProps {
  crossed: number;
  /** If null, the number is unknown and the bar is striped. */
  notCrossed: number | null;
  isProcessing?: boolean;
}

export function CrossingProgressBar({ crossed, notCrossed, isProcessing = true }: CrossingProgressBarProps) {
  const { palette } = useTheme();
  const [crossedColor, missingColor] = isProcessing
    ? [palette.success.main, palette.error.main]
    : [palette.grey[400], palette.grey[700]];
  const total = Math.max(0, crossed + (notCrossed ?? 0));
  const widthOf = (count: number) => (total > 0 ? Math.min(100, (count / total) * 100) : 0);
  const segment = (count: number, color: string) =>
    widthOf(count) > 0 && <Box sx={{ width: `${widthOf(count)}%`, minWidth: 6, bgcolor: color }} />;

  return (
    <Box
      sx={{
        display: 'flex',
        height: 6,
        borderRadius: 3,
        overflow: 'hidden',
        bgcolor: alpha(palette.common.white, isProcessing ? 0.12 : 0.07),
      }}
    >
      {notCrossed === null ? (
        <Box sx={{ flex: 1, opacity: crossed > 0 ? 1 : 0.45, background: stripes(crossedColor) }} />
      ) : (
        <>
          {segment(crossed, crossedColor)}
          {segment(notCrossed, missingColor)}
        </>
      )}
    </Box>
  );
}

function stripes(color: string): string {
  const [strong, faint] = [alpha(color, 0.7), alpha(color, 0.3)];
  return `repeating-linear-gradient(135deg, ${strong} 0 12px, ${faint} 12px 24px)`;
}
