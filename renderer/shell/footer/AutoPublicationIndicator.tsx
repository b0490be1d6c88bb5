import { useQuery } from '@apollo/client/react';
import Sync from '@mui/icons-material/Sync';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Stack from '@mui/material/Stack';
import { keyframes } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { EventConfig } from '../../data/AppConfigurationProvider';
import { GetAutoPublicationStatusDocument } from '../../data/generated/graphql';
import {
  autoPublicationKinds,
  formatPublicationTime,
  summarizeAutoPublication,
  type AutoPublicationSummary,
} from './autoPublication';
import { PublicationRuntimeCard } from './PublicationRuntimeCard';
import { publicationToneColor } from './publicationToneColor';

const autoPublicationAttention = keyframes`50% { transform: scale(1.12); }`;
const autoPublicationSuccess = keyframes`
  from { box-shadow: 0 0 0 0 rgba(102, 187, 106, 0.8); }
  to { box-shadow: 0 0 0 6px rgba(102, 187, 106, 0); }
`;

const iconEffect: Partial<Record<AutoPublicationSummary['effect'], object>> = {
  attention: {
    boxShadow: '0 0 0 3px rgba(255, 167, 38, 0.35)',
    animation: `${autoPublicationAttention} 1.2s ease-in-out infinite`,
  },
  success: { animation: `${autoPublicationSuccess} 1300ms ease-out` },
};

export function AutoPublicationIndicator({ event }: { event: EventConfig }) {
  const { t } = useTranslation();
  const { data } = useQuery(GetAutoPublicationStatusDocument, {
    variables: { event_token: event.event_token ?? '' },
    fetchPolicy: 'network-only',
    pollInterval: 1000,
    notifyOnNetworkStatusChange: false,
  });
  const [now, setNow] = useState(Date.now);
  const status = data?.getAutoPublicationStatus;
  const kinds = autoPublicationKinds(event.publication_auto_update, status, t);
  const summary = summarizeAutoPublication(kinds, now, t);

  // The success effect ends after a few seconds, even if no new status arrives.
  useEffect(() => {
    setNow(Date.now());
    if (summary.effect !== 'success') return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [status, summary.effect]);

  const color = publicationToneColor[summary.tone];
  const showsLabel = summary.effect !== 'ready' && summary.effect !== 'off';
  const panel = (
    <Box sx={{ width: 340, py: 0.5 }}>
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center', mb: 1 }}>
        <Sync sx={{ color }} />
        <Box sx={{ flex: 1 }}>
          <Typography sx={{ fontWeight: 600 }}>{t('Auto publish')}</Typography>
          <Typography variant="caption" sx={{ color: 'text.secondary' }}>
            {status
              ? t('Updated {{time}}', { time: formatPublicationTime(status.updated_at, t) })
              : t('Waiting for local status')}
          </Typography>
        </Box>
        <Chip size="small" color={summary.tone} label={summary.chipLabel} />
      </Stack>
      <Stack spacing={1}>
        {kinds.map((kind) => (
          <PublicationRuntimeCard key={kind.key} kind={kind} races={event.races ?? []} now={now} />
        ))}
      </Stack>
    </Box>
  );

  return (
    <Tooltip title={panel} placement="top-start" slotProps={{ tooltip: { sx: { maxWidth: 'none' } } }}>
      <Stack
        direction="row"
        spacing={0.75}
        tabIndex={0}
        role="img"
        aria-label={summary.label}
        sx={{ alignItems: 'center', color }}
      >
        <Sync
          fontSize="small"
          sx={{
            borderRadius: '50%',
            transition: 'color 0.18s, box-shadow 0.18s, transform 0.18s',
            ...iconEffect[summary.effect],
            '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
          }}
        />
        {showsLabel && (
          <Typography variant="caption" noWrap sx={{ fontWeight: 700 }}>
            {summary.label}
          </Typography>
        )}
      </Stack>
    </Tooltip>
  );
}
