/*
 * Draws the common frame of the detail sections: a panel with a heading, optional content beside
 * it, and the children below.
 */
import { Box, Paper, Typography } from '@mui/material';
import type { ReactNode } from 'react';

interface SectionCardProps {
  title: string;
  /**
   * Sits in the same row as the title and wraps below it when space runs out.
   */
  titleContent?: ReactNode;
  width?: number | string;
  /**
   * If this is not set, the content determines the height.
   */
  height?: number | string;
  /**
   * Gives a flat panel with a border, less padding and a smaller heading instead of a raised one.
   */
  outlined?: boolean;
  children: ReactNode;
}

/**
 * The title is also the accessible name of the section. The minimum width of 0 lets the card
 * shrink inside a flex row instead of being held open by wide content such as a grid.
 */
export function SectionCard(props: SectionCardProps) {
  const { title, titleContent, width = '100%', height, outlined = false, children } = props;
  return (
    <Paper
      component="section"
      aria-label={title}
      variant={outlined ? 'outlined' : 'elevation'}
      elevation={outlined ? 0 : 3}
      sx={{
        display: 'flex',
        flexDirection: 'column',
        boxSizing: 'border-box',
        width,
        height,
        minWidth: 0,
        p: outlined ? 1.25 : 2,
        bgcolor: 'custom.menuBackground',
        borderColor: 'divider',
        borderRadius: 2,
      }}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1, mb: 1 }}>
        <Typography variant={outlined ? 'subtitle2' : 'h6'} component="h2">
          {title}
        </Typography>
        {titleContent}
      </Box>
      {children}
    </Paper>
  );
}
