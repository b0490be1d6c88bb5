/*
 * Draws the two kinds of welcome guide cards, numbered setup steps and tools. Each kind prepares
 * its own emblem, heading and panel style and passes them to a common frame, which adds the
 * status, help, description, buttons and hint. The texts and the status arrive ready in `content`,
 * so the cards decide only the look, and the action buttons are supplied by the caller as
 * children.
 */
import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { alpha, useTheme, type Theme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { GuideCardContent, GuideTone } from './guideCardModel';
import {
  GuideHint,
  HelpButton,
  Overline,
  paletteColor,
  panelStyle,
  Tile,
  type GuidePalette,
} from './guideParts';
import type { StepContent } from './setupStepsModel';
import type { ToolContent } from './toolsModel';

/**
 * Generic because the two cards read different content: step cards show `meta` and tool cards show
 * `eyebrow`, next to the fields they share.
 */
interface CardProps<Content> {
  content: Content;
  icon: SvgIconComponent;
  /** The buttons of the card. */
  children: ReactNode;
}

/**
 * Cuts the text after two lines. The clamp needs the `-webkit-box` display, the vertical
 * orientation and the hidden overflow together. `anywhere` breaks a long word that would otherwise
 * widen the card.
 */
const twoLines = {
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: 2,
  overflow: 'hidden',
  overflowWrap: 'anywhere',
};

export function WelcomeGuideStepCard({
  step,
  highlighted,
  content,
  icon: Icon,
  children,
}: CardProps<StepContent> & { step: number; highlighted: boolean }) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  // The number, the icon and, on a highlighted card, the border and the glow share this color.
  const color = highlighted ? palette.custom.accent : palette.text.secondary;
  const emblem = (
    <>
      <Tile color={color}>{step}</Tile>
      <Icon sx={{ color }} />
    </>
  );
  const heading = (
    <div>
      {highlighted && <Overline>{t('Next best action')}</Overline>}
      <Typography variant="h6" component="h3" sx={{ lineHeight: 1.3 }}>
        {content.title}
      </Typography>
      <Typography variant="body2" sx={twoLines}>
        {content.meta}
      </Typography>
    </div>
  );
  // The spread comes first, so the border color set here wins over one from `panelStyle`. Other
  // steps use the panel style without a color and have no glow.
  const look = highlighted
    ? { ...panelStyle(color), borderColor: color, boxShadow: `0 0 18px ${alpha(color, 0.35)}` }
    : panelStyle();
  return <CardFrame {...{ content, emblem, heading, look }}>{children}</CardFrame>;
}

export function WelcomeGuideToolCard({
  palette = 'accent',
  content,
  icon: Icon,
  children,
}: CardProps<ToolContent> & { palette?: GuidePalette }) {
  // The palette name is resolved against the current theme, so the card follows a theme change.
  const color = paletteColor(useTheme(), palette);
  const emblem = (
    <Tile color={color}>
      <Icon />
    </Tile>
  );
  const heading = (
    <div>
      <Typography variant="overline" component="p" sx={{ color: 'text.secondary', lineHeight: 1.6 }}>
        {content.eyebrow}
      </Typography>
      <Typography variant="h6" component="h3" sx={{ lineHeight: 1.3 }}>
        {content.title}
      </Typography>
    </div>
  );
  return (
    <CardFrame {...{ content, emblem, heading }} look={panelStyle(color)}>
      {children}
    </CardFrame>
  );
}

interface CardFrameProps {
  content: GuideCardContent;
  emblem: ReactNode;
  heading: ReactNode;
  look: object;
  children: ReactNode;
}

function CardFrame({ content, emblem, heading, look, children }: CardFrameProps) {
  const { title, description, status, helpPage, hint } = content;
  // The description takes the spare height, which pushes the buttons to the bottom of a stretched
  // card. In the top row, `ml: 'auto'` moves the chip to the right, and `minWidth: 0` lets a long
  // status label shrink to leave room for the help button.
  return (
    <Stack component="section" aria-label={title} sx={{ ...look, gap: 1 }}>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        {emblem}
        <Chip
          size="small"
          label={status.label}
          sx={(theme) => ({
            ml: 'auto',
            minWidth: 0,
            fontWeight: 700,
            ...guideStatusStyle(theme, status.tone),
          })}
        />
        <HelpButton page={helpPage} />
      </Stack>
      {heading}
      <Typography variant="body2" sx={{ flex: 1, color: 'text.secondary' }}>
        {description}
      </Typography>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: 1, pt: 0.5 }}>
        {children}
        {hint && <GuideHint>{hint}</GuideHint>}
      </Box>
    </Stack>
  );
}

/**
 * A tone without a case returns undefined, and spreading that leaves the chip in its default
 * colors. A new tone therefore needs its own case.
 */
function guideStatusStyle({ palette }: Theme, tone: GuideTone) {
  const { success, primary, warning, text, common } = palette;
  switch (tone) {
    case 'done':
      // The main shade is too light behind white text.
      return { color: common.white, bgcolor: success.dark };
    case 'ready':
      return { color: common.white, bgcolor: primary.main };
    // Stands out through a border and a light tint instead of the solid fill of the two tones
    // above.
    case 'recommended':
      return {
        color: warning.light,
        bgcolor: alpha(warning.main, 0.14),
        border: `1px solid ${alpha(warning.main, 0.42)}`,
      };
    // Text and fill share one muted color, at full strength and at 16 percent, so the chip recedes
    // behind the other tones.
    case 'blocked':
      return { color: text.secondary, bgcolor: alpha(text.secondary, 0.16) };
  }
}
