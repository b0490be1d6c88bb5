import InfoIcon from '@mui/icons-material/InfoOutlined';
import { alpha, Box, Card, Chip, IconButton, Tooltip, Typography, type ChipProps } from '@mui/material';
import { lighten, type Theme } from '@mui/material/styles';
import type { ReactElement, ReactNode } from 'react';
import { HelpLinkTooltip } from '../../ui/HelpLinkTooltip';

export interface PanelBadge {
  key?: string;
  icon?: ReactElement;
  label: ReactNode;
  color?: ChipProps['color'];
  variant?: ChipProps['variant'];
  tooltip?: string;
}

export type PanelTone = 'primary' | 'secondary' | 'success' | 'warning' | 'error' | 'info';

export interface PanelStat {
  key?: string;
  icon?: ReactNode;
  label: ReactNode;
  value: ReactNode;
  tone?: PanelTone;
  tooltip?: string;
}

interface PanelTitleCardProps {
  icon: ReactNode;
  eyebrow?: string;
  title: ReactNode;
  titleActions?: ReactNode;
  subtitle?: ReactNode;
  helpContent?: ReactNode;
  helpHighlights?: readonly string[];
  helpLink?: string;
  helpLinkText?: string;
  badges?: readonly PanelBadge[];
  stats?: readonly PanelStat[];
  actions?: ReactNode;
  /** Whether the card fills the width of the panel and shows its figures on the right. */
  fillsRow?: boolean;
}

export function PanelTitleCard(props: PanelTitleCardProps) {
  const { icon, eyebrow, title, titleActions, subtitle, actions, badges = [], stats = [], fillsRow } = props;
  const help = <PanelHelp {...props} />;

  return (
    <Card
      variant="outlined"
      sx={({ palette }) => ({
        width: fillsRow ? '100%' : 'fit-content',
        boxSizing: 'border-box',
        maxWidth: '100%',
        p: 1.5,
        ...(fillsRow && {
          display: 'flex',
          flexWrap: 'wrap',
          alignItems: 'center',
          columnGap: 3,
          rowGap: 1.25,
        }),
        bgcolor: 'custom.modalBackground',
        borderColor: alpha(palette.custom.accent, 0.35),
      })}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1.5, flex: fillsRow ? 1 : undefined }}>
        <Box sx={iconTile}>{icon}</Box>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
            <Typography variant="overline" color="textSecondary" sx={{ lineHeight: 1.6 }}>
              {eyebrow}
            </Typography>
            {!actions && help}
          </Box>
          <Box
            sx={{
              display: 'flex',
              flexWrap: fillsRow ? 'nowrap' : 'wrap',
              alignItems: 'center',
              columnGap: 1,
            }}
          >
            <Typography variant="h5" component="h1" noWrap sx={{ fontWeight: 700 }}>
              {title}
            </Typography>
            {titleActions}
          </Box>
          <Typography variant="body2" color="textSecondary" sx={fillsRow ? undefined : wrappedText}>
            {subtitle}
          </Typography>
        </Box>
        {actions && (
          <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
            {actions}
            {help}
          </Box>
        )}
      </Box>
      {badges.length > 0 && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75, mt: fillsRow ? 0 : 1.25 }}>
          {badges.map(({ key, tooltip, color = 'default', variant = 'outlined', ...badge }, index) => (
            <Tooltip key={key ?? `panel-title-card-badge-${index}`} title={tooltip ?? ''}>
              <Chip {...badge} color={color} variant={variant} size="small" sx={{ fontWeight: 700 }} />
            </Tooltip>
          ))}
        </Box>
      )}
      {stats.length > 0 && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mt: fillsRow ? 0 : 1.25 }}>
          {stats.map((stat, index) => (
            <StatTile key={stat.key ?? `panel-title-card-stat-${index}`} {...stat} />
          ))}
        </Box>
      )}
    </Card>
  );
}

/** Without this, long text would make the card wider instead of wrapping. */
const wrappedText = { width: 0, minWidth: 'max(100%, 360px)' };

const iconTile = {
  display: 'grid',
  placeItems: 'center',
  width: 44,
  height: 44,
  flexShrink: 0,
  borderRadius: 1.5,
  background: ({ palette }: Theme) =>
    `linear-gradient(135deg, ${palette.custom.accent}, ${palette.primary.main})`,
};

function StatTile({ icon, label, value, tone, tooltip }: PanelStat) {
  return (
    <Tooltip title={tooltip ?? ''}>
      <Box
        sx={({ palette }) => ({
          display: 'flex',
          alignItems: 'center',
          gap: 1,
          minWidth: 110,
          px: 1.25,
          py: 0.5,
          border: '1px solid',
          borderRadius: 1,
          borderColor: tone ? alpha(palette[tone].main, 0.4) : 'divider',
          bgcolor: tone ? alpha(palette[tone].main, 0.12) : alpha('#fff', 0.03),
          // The normal tone would be too dark on the tinted background.
          color: tone ? lighten(palette[tone].main, 0.45) : 'text.primary',
        })}
      >
        {icon}
        <Box>
          <Typography variant="caption" component="div" sx={{ lineHeight: 1.3 }}>
            {label}
          </Typography>
          <Typography component="div" sx={{ fontWeight: 700, lineHeight: 1.3 }}>
            {value}
          </Typography>
        </Box>
      </Box>
    </Tooltip>
  );
}

function PanelHelp({ title, helpContent, helpHighlights = [], helpLink, helpLinkText }: PanelTitleCardProps) {
  if (!helpContent && helpHighlights.length === 0 && !helpLink) return null;
  const content = (
    <Box>
      <Typography variant="subtitle2" sx={{ fontWeight: 700 }}>
        {title}
      </Typography>
      <Typography variant="body2">{helpContent}</Typography>
      {helpHighlights.map((highlight) => (
        <Typography key={highlight} variant="body2">
          • {highlight}
        </Typography>
      ))}
    </Box>
  );
  return (
    <HelpLinkTooltip
      tooltipContent={content}
      tooltipLink={helpLink}
      tooltipLinkText={helpLinkText}
      enterDelay={250}
      placement="bottom-end"
    >
      <IconButton size="small" aria-label={typeof title === 'string' ? title : undefined}>
        <InfoIcon fontSize="small" />
      </IconButton>
    </HelpLinkTooltip>
  );
}
