import { Alert, AlertTitle, Box, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { PassingsCompatibility } from './passingsCompatibility';
import { formatRankLabel, type RankingPreviewRow, type SwapParticipant } from './swapModel';
import { SwapParticipantCard } from './SwapParticipantCard';
import type { SwapOutcomeData } from './useParticipantSwap';

interface SwapOutcomeProps {
  source: SwapParticipant;
  target: SwapParticipant;
  outcome: SwapOutcomeData;
}

export function SwapOutcome(props: SwapOutcomeProps) {
  return props.outcome.mode === 'TIME' ? <TimeSwapOutcome {...props} /> : <BibSwapOutcome {...props} />;
}

function BibSwapOutcome({ source, target, outcome }: SwapOutcomeProps) {
  const { t } = useTranslation();
  const ofSource = { participant: source, raceName: outcome.sourceRace?.name };
  const ofTarget = { participant: target, raceName: outcome.targetRace?.name };
  return (
    <>
      <Box
        sx={{
          display: 'grid',
          gap: 2,
          gridTemplateColumns: { xs: 'minmax(0, 1fr)', sm: 'repeat(2, minmax(0, 1fr))' },
        }}
      >
        <Panel title={t('Before swap')}>
          <SwapParticipantCard {...ofSource} bib={source.bib} chip={source.chip} />
          <SwapParticipantCard {...ofTarget} bib={target.bib} chip={target.chip} />
        </Panel>
        <Panel title={t('After swap')}>
          <SwapParticipantCard {...ofSource} bib={target.bib} chip={target.chip} />
          <SwapParticipantCard {...ofTarget} bib={source.bib} chip={source.chip} />
        </Panel>
      </Box>
      {outcome.unswappedDetails.length > 0 && (
        <Alert severity="warning">
          {t('Planned starts, statuses and penalties stay with the names: {{names}}', {
            names: outcome.unswappedDetails.join(', '),
          })}
        </Alert>
      )}
      <Compatibility outcome={outcome} />
    </>
  );
}

function Compatibility({ outcome }: { outcome: SwapOutcomeData }) {
  const { t } = useTranslation();
  const { projections, isCrossRace } = outcome;
  const both = [projections.source, projections.target];
  const severity = both.some(({ zero_overlap }) => zero_overlap) ? 'error' : 'warning';
  const counts = ({ compatible_count, incompatible_count }: PassingsCompatibility) =>
    `\u00a0${compatible_count} ${t('compatible', { count: compatible_count })} / ${incompatible_count} ${t('incompatible', { count: incompatible_count })}`;

  if (outcome.arePassingsLoading) return <Hint text={t('Loading passings compatibility preview...')} />;
  if (isCrossRace) {
    return (
      <Alert severity={severity}>
        <AlertTitle>{t('Cross-race bib swap')}</AlertTitle>
        {t('Projected compatibility after swap can change passings rankability.')}
        <div>
          {t('Projected for current participant')}:{counts(projections.source)}
        </div>
        <div>
          {t('Projected for target participant')}:{counts(projections.target)}
        </div>
      </Alert>
    );
  }
  if (both.every(({ incompatible_count }) => incompatible_count === 0)) return null;
  return (
    <Alert severity={severity}>
      {t('Some projected passings are incompatible with race checkpoints after swap.')}
    </Alert>
  );
}

function TimeSwapOutcome({ outcome }: SwapOutcomeProps) {
  const { t } = useTranslation();
  const { available, participants } = outcome.ranking;
  if (outcome.isBlocked) {
    return (
      <Alert severity="error">
        {t('Time swap is only available between participants in the same race.')}
      </Alert>
    );
  }
  if (outcome.isRankingLoading) return <Hint text={t('Loading ranking preview...')} />;
  if (!available) return <Alert severity="info">{t('Ranking preview unavailable')}</Alert>;
  return (
    <Panel title={t('Ranking preview')}>
      {participants.map(({ participant, name, rows }, index) => (
        <Box
          key={participant?.participant_token ?? index}
          sx={{ p: 1.25, border: '1px solid', borderColor: 'divider', borderRadius: 1 }}
        >
          <Typography sx={{ fontWeight: 700, mb: 0.5 }}>{name}</Typography>
          {rows?.map((row) => (
            <RankLine key={row.key} row={row} />
          ))}
        </Box>
      ))}
    </Panel>
  );
}

const DIRECTION_COLORS: Readonly<Record<string, string | undefined>> = {
  up: 'success.main',
  down: 'warning.main',
};

function RankLine({ row }: { row: RankingPreviewRow }) {
  const { t } = useTranslation();
  return (
    <Typography variant="body2" sx={{ display: 'flex', gap: 1 }}>
      <Box component="span" sx={{ flex: 1 }}>
        {t(row.label)}
      </Box>
      <span>{formatRankLabel(row.currentRank)}</span>
      <span>{'->'}</span>
      <Box
        component="span"
        sx={{ fontWeight: 700, color: DIRECTION_COLORS[row.direction ?? ''] ?? 'text.secondary' }}
      >
        {formatRankLabel(row.projectedRank)}
      </Box>
    </Typography>
  );
}

function Panel({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Box component="section" sx={{ display: 'grid', gap: 1, alignContent: 'start' }}>
      <Typography variant="subtitle2" component="h3">
        {title}
      </Typography>
      {children}
    </Box>
  );
}

function Hint({ text }: { text: string }) {
  return <Typography sx={{ color: 'text.secondary' }}>{text}</Typography>;
}
