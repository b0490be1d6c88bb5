/*
 * Provides the frame of a device card and the row of checkpoint chips. The frame knows nothing
 * about devices: it places three ready-made parts and colours the left edge. The chips shorten a
 * long list of checkpoints to a few names and a count.
 */
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Chip from '@mui/material/Chip';
import Tooltip from '@mui/material/Tooltip';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { Choice } from '../../ui/dialogs/ChoiceField';

/**
 * How many checkpoints are shown by name before the rest are merged into one chip.
 */
const NAMED_CHECKPOINTS = 2;

interface DeviceCardLayoutProps {
  label: string;
  identity: ReactNode;
  metrics: ReactNode;
  actions: ReactNode;
  /** A colour of the theme, such as "success.main". */
  borderColor: string;
}

/** Shared by timing devices and cameras. */
export function DeviceCardLayout({ label, identity, metrics, actions, borderColor }: DeviceCardLayoutProps) {
  // The parts are stacked on narrow screens and stand in three columns from the lg breakpoint. The
  // left border must come after the general borderColor, which sets all four sides and would
  // otherwise override it.
  return (
    <Card
      component="article"
      aria-label={label}
      variant="outlined"
      sx={{
        display: 'grid',
        gridTemplateColumns: {
          xs: 'minmax(0, 1fr)',
          lg: 'minmax(360px, 1.8fr) minmax(180px, 0.75fr) minmax(220px, 0.85fr)',
        },
        alignItems: 'center',
        gap: 2,
        p: 2,
        borderRadius: 2,
        borderColor: 'divider',
        borderLeftWidth: 4,
        borderLeftColor: borderColor,
        bgcolor: 'custom.menuBackground',
      }}
    >
      <Box sx={{ minWidth: 0 }}>{identity}</Box>
      <Box>{metrics}</Box>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 2, justifyContent: { lg: 'flex-end' } }}>
        {actions}
      </Box>
    </Card>
  );
}

export function DeviceCheckpointChips({ checkpoints }: { checkpoints: readonly Choice[] }) {
  const { t } = useTranslation();
  if (checkpoints.length === 0) return null;
  // With five checkpoints this is 3, giving two names and a chip for 3 more. With one or two it is
  // at most 0 and the chip is left out. The tooltip lists all the labels, including the two
  // already visible.
  const further = checkpoints.length - NAMED_CHECKPOINTS;
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: 0.75 }}>
      <PlaceOutlined fontSize="small" sx={{ color: 'text.secondary' }} />
      {checkpoints.slice(0, NAMED_CHECKPOINTS).map(({ value, label }) => (
        <Chip key={value} size="small" variant="outlined" label={label} />
      ))}
      {further > 0 && (
        <Tooltip describeChild title={checkpoints.map(({ label }) => label).join(', ')}>
          <Chip size="small" variant="outlined" label={`+${further} ${t('more')}`} />
        </Tooltip>
      )}
    </Box>
  );
}
