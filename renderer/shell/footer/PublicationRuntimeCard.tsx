import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import Paper from '@mui/material/Paper';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import { publicationIcons } from '../header/publicationIcons';
import {
  describePublicationRuntime,
  formatPublicationCountdown,
  formatPublicationTime,
  publicationRaceLabels,
  textList,
  type AutoPublicationKind,
} from './autoPublication';
import { publicationToneColor } from './publicationToneColor';

interface PublicationRuntimeCardProps {
  kind: AutoPublicationKind;
  races: Parameters<typeof publicationRaceLabels>[1];
  now: number;
}

export function PublicationRuntimeCard({ kind, races, now }: PublicationRuntimeCardProps) {
  const { t } = useTranslation();
  const { label, detail, tone } = describePublicationRuntime(kind, now, t);
  const runtime = kind.runtime ?? {};
  const Icon = publicationIcons[kind.key];
  const color = publicationToneColor[tone];

  const duration = (milliseconds: number | null | undefined) =>
    milliseconds == null ? t('N/A') : formatPublicationCountdown(milliseconds);
  const next = runtime.next_publish_at
    ? `${formatPublicationTime(runtime.next_publish_at, t)} (${duration(runtime.countdown_ms)})`
    : t('N/A');
  const last = runtime.last_publish_completed_at
    ? `${formatPublicationTime(runtime.last_publish_completed_at, t)} / ${t(runtime.last_publish_source || 'N/A')}`
    : t('Never');
  const counts = t('{{autoCount}} auto / {{manualCount}} manual', {
    autoCount: runtime.auto_publish_count ?? 0,
    manualCount: runtime.manual_publish_count ?? 0,
  });
  const burst = t('Dirty marks: {{dirtyCount}} · Burst: {{burstAge}}/{{maxWait}} · Quiet: {{quietPeriod}}', {
    dirtyCount: runtime.dirty_mark_count ?? 0,
    burstAge: duration(runtime.burst_age_ms),
    maxWait: duration(runtime.max_wait_ms),
    quietPeriod: duration(runtime.quiet_period_ms),
  });

  const reasons = textList(runtime.dirty_reasons)
    .map((reason) => t(reason))
    .join(', ');
  const raceNames = publicationRaceLabels(runtime.affected_race_tokens, races).join(', ');
  const cause = [
    reasons && t('Reasons: {{reasons}}', { reasons }),
    raceNames && t('Races: {{races}}', { races: raceNames }),
  ]
    .filter(Boolean)
    .join(' · ');

  return (
    <Paper sx={{ p: 1, bgcolor: 'custom.menuBackground' }}>
      <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
        <Icon fontSize="small" sx={{ color }} />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography variant="body2" sx={{ fontWeight: 700 }}>
            {kind.label}
          </Typography>
          <Typography variant="caption" sx={{ color: 'text.secondary', overflowWrap: 'anywhere' }}>
            {detail}
          </Typography>
        </Box>
        <Chip size="small" color={tone} label={label} />
      </Stack>
      <Stack direction="row" spacing={1} sx={{ my: 0.75 }}>
        <Tile label={t('Next')} value={next} />
        <Tile label={t('Last')} value={last} />
        <Tile label={t('Count')} value={counts} />
      </Stack>
      <Typography component="p" variant="caption" sx={{ color: 'text.secondary' }}>
        {burst}
        {runtime.has_pending_publication && ` · ${t('Guard: in flight')}`}
      </Typography>
      {cause && (
        <Typography component="p" variant="caption" sx={{ color: 'text.secondary' }}>
          {cause}
        </Typography>
      )}
    </Paper>
  );
}

function Tile({ label, value }: { label: string; value: string }) {
  return (
    <Box sx={{ flex: 1, minWidth: 0 }}>
      <Typography variant="caption" sx={{ color: 'text.secondary' }}>
        {label}
      </Typography>
      <Typography variant="caption" component="p">
        {value}
      </Typography>
    </Box>
  );
}
