/*
 * Supplies the shared visual pieces of the welcome guide: panel styling, a responsive grid, small
 * text elements and a help link. Colours come from the theme through `paletteColor`, while
 * `panelStyle` and `Tile` take a finished colour string and derive transparent shades from it.
 * Nothing here holds state.
 */
import HelpOutlined from '@mui/icons-material/HelpOutlineOutlined';
import TimerOutlined from '@mui/icons-material/TimerOutlined';
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import { alpha, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { settings } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';

/**
 * `run` is a setup step added to the icons of the tab areas, so that a step name can be used
 * directly as the key.
 */
export const stepIcons = { ...areaIcons, run: TimerOutlined };

export type GuidePalette = 'accent' | 'primary';

export function paletteColor({ palette }: Theme, name: GuidePalette): string {
  return name === 'accent' ? palette.custom.accent : palette.primary.main;
}

/**
 * Without a colour the panel gets the neutral divider border and no gradient. With one, the border
 * uses it at 35% opacity and the gradient starts at 16% and fades out at 65% of its length.
 */
export function panelStyle(color?: string) {
  return {
    p: 2,
    minWidth: 0,
    borderRadius: 3,
    border: 1,
    borderColor: color ? alpha(color, 0.35) : 'divider',
    bgcolor: 'custom.menuBackground',
    backgroundImage: color && `linear-gradient(160deg, ${alpha(color, 0.16)}, transparent 65%)`,
  };
}

/** The number of columns is 1 in narrow windows, 2 in medium windows, and `columns` in wide windows. */
export function CardGrid({ columns, children }: { columns: number; children: ReactNode }) {
  // With `columns` set to 4, a wide window gets `repeat(4, 1fr)`, while the two narrower layouts
  // ignore the value.
  const gridTemplateColumns = { xs: '1fr', sm: '1fr 1fr', lg: `repeat(${columns}, 1fr)` };
  return <Box sx={{ display: 'grid', gap: 2, gridTemplateColumns }}>{children}</Box>;
}

/**
 * `flex: 'none'` keeps the 36-pixel square from being squeezed when it stands beside long text in
 * a flex row.
 */
export function Tile({ color, children }: { color: string; children: ReactNode }) {
  return (
    <Box
      sx={{
        flex: 'none',
        display: 'grid',
        placeItems: 'center',
        width: 36,
        height: 36,
        borderRadius: 2,
        fontWeight: 700,
        bgcolor: alpha(color, 0.3),
      }}
    >
      {children}
    </Box>
  );
}

export function Overline({ palette = 'accent', children }: { palette?: GuidePalette; children: string }) {
  return (
    <Typography
      variant="overline"
      component="p"
      sx={{ fontWeight: 700, lineHeight: 1.6, color: (theme) => paletteColor(theme, palette) }}
    >
      {children}
    </Typography>
  );
}

/** Takes a full line, so that the buttons of neighbouring cards line up. */
export function GuideHint({ children }: { children: ReactNode }) {
  // The order of -1 places the hint before siblings with the default order, wherever it is written
  // in the markup. This takes effect only inside a flex or grid container. Long words may break
  // anywhere, so they cannot widen the card.
  return (
    <Typography
      variant="body2"
      sx={{ order: -1, width: 1, textAlign: 'center', color: 'text.secondary', overflowWrap: 'anywhere' }}
    >
      {children}
    </Typography>
  );
}

/** Opens the help site outside the application. */
export function HelpButton({ page }: { page: string }) {
  const { t } = useTranslation();
  // `page` is a path below the configured help address and is joined with a slash, so it must not
  // start with one.
  return (
    <Tooltip title={t('Get Help')}>
      <IconButton
        size="small"
        href={`${settings.helpUrl}/${page}`}
        target="_blank"
        rel="noopener noreferrer"
        sx={{ color: 'text.secondary' }}
      >
        <HelpOutlined fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
