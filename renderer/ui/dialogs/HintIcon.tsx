import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import Tooltip, { type TooltipProps } from '@mui/material/Tooltip';

interface HintIconProps {
  icon: SvgIconComponent;
  /** Translated by the caller. */
  text: string;
  color?: string;
  size?: number;
  placement?: TooltipProps['placement'];
}

/** An icon with a tooltip that explains its meaning. Screen readers read the text too. */
export function HintIcon({
  icon: Icon,
  text,
  color = 'text.secondary',
  size = 24,
  placement,
}: HintIconProps) {
  return (
    <Tooltip title={text} placement={placement}>
      <Box component="span" role="img" sx={{ display: 'inline-flex', flexShrink: 0, color }}>
        <Icon sx={{ fontSize: size }} />
      </Box>
    </Tooltip>
  );
}
