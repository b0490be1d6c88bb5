import Box from '@mui/material/Box';
import Link from '@mui/material/Link';
import Tooltip, { type TooltipProps } from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

interface HelpLinkTooltipProps extends Omit<TooltipProps, 'title'> {
  tooltipContent: ReactNode;
  tooltipLink?: string;
  tooltipLinkText?: string;
}

export function HelpLinkTooltip({
  tooltipContent,
  tooltipLink,
  tooltipLinkText,
  ...tooltip
}: HelpLinkTooltipProps) {
  const help = (
    <Box sx={{ p: 0.5 }}>
      <Typography variant="body2" component="div">
        {tooltipContent}
      </Typography>
      {tooltipLink && (
        <Link
          href={tooltipLink}
          target="_blank"
          rel="noopener noreferrer"
          variant="body2"
          underline="hover"
          sx={{ display: 'inline-block', mt: 0.5, fontWeight: 700, color: 'custom.accent' }}
        >
          {tooltipLinkText}
        </Link>
      )}
    </Box>
  );
  return <Tooltip disableInteractive={!tooltipLink} title={help} {...tooltip} />;
}
