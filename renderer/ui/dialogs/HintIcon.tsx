import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import Tooltip, { type TooltipProps } from '@mui/material/Tooltip';

interface HintIconProps {
  icon: SvgIconComponent;
  text: string;
  color?: string;
  size?: number;
  placement?: TooltipProps['placement'];
}

/** An icon with a tooltip that screen readers also read. */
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
