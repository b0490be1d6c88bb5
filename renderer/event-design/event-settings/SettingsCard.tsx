/*
 * Draws the shared frame of a settings section: an outlined card with an icon and title, an
 * optional element at the right end of the header, a description and then the section's own
 * controls. It keeps no state.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

interface SettingsCardProps {
  icon: SvgIconComponent;
  title: string;
  description: string;
  tone?: 'error' | 'warning';
  aside?: ReactNode;
  children: ReactNode;
}

export function SettingsCard({ icon: Icon, title, description, tone, aside, children }: SettingsCardProps) {
  // Without a tone this is undefined, so border and header keep their default colours; 'error'
  // gives the theme colour 'error.main'.
  const color = tone && `${tone}.main`;
  return (
    <Card
      component="section"
      aria-label={title}
      variant="outlined"
      sx={{ p: 2.5, bgcolor: 'custom.drawerBackground', borderColor: color }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, color }}>
        <Icon fontSize="small" />
        <Typography component="h2" variant="subtitle1" sx={{ flex: 1, fontWeight: 600 }}>
          {title}
        </Typography>
        {aside}
      </Box>
      <Typography variant="body2" sx={{ color: 'text.secondary', mt: 0.5, mb: 2.5 }}>
        {description}
      </Typography>
      {children}
    </Card>
  );
}
