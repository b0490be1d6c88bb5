/*
 * Renders the card of a race's progress, with the header and its clock above the leaders and the
 * counts per status. Card holds the state of passings processing, because both the switch in the
 * header and the folding of the figures depend on it. Folding is done in CSS alone, so hovering
 * over the card or focusing something in it opens the figures without a render.
 */
import ArrowForward from '@mui/icons-material/ArrowForwardRounded';
import Box from '@mui/material/Box';
import { useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { Fragment, memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { RaceLeader } from '../../domain/results/raceLeaders';
import type { RaceProgressRow } from '../../domain/results/raceProgress';
import { openParticipant } from '../../participants/openParticipant';
import { RaceLeaderCard } from './RaceLeaderCard';
import { excludedText, statusTilesOf } from './raceProgressCardModel';
import { RaceProgressHeader } from './RaceProgressHeader';
import { StatusCountTile } from './StatusCountTile';
import { useProcessPassings } from './useProcessPassings';

interface RaceProgressCardProps {
  /**
   * Null shows a short message in place of the figures and the header.
   */
  row: RaceProgressRow | null;
  eventToken: string | null | undefined;
  /** `dashboard` is a larger card. */
  variant?: 'operations' | 'dashboard';
  /**
   * Passed on to the header, where the reset button is hidden by default.
   */
  showResetAction?: boolean;
  /** Collapses the figures while the race does not process passings. Hovering over the card expands them. */
  collapseInfoWhenClosed?: boolean;
  /**
   * Folds the figures whether or not passings are processed. Like collapseInfoWhenClosed, it has
   * an effect only on the `dashboard` variant.
   */
  collapseInfoByDefault?: boolean;
  /** Shown beside the race's name. */
  headerAction?: ReactNode;
  onResetSuccess?: () => unknown;
}

const surface = { bgcolor: 'custom.menuBackground', border: 1, borderColor: 'divider', borderRadius: 3 };

/**
 * The hooks that need a row are in Card, since they could not follow the early return here.
 */
export function RaceProgressCard({ row, ...props }: RaceProgressCardProps) {
  const { t } = useTranslation();
  if (!row) {
    return (
      <Box sx={{ ...surface, p: 2 }}>
        <Typography sx={{ color: 'text.secondary' }}>{t('No race progress available')}</Typography>
      </Box>
    );
  }
  return <Card row={row} {...props} />;
}

/**
 * What remains in `header`, namely showResetAction, headerAction and onResetSuccess, goes to the
 * header unchanged.
 */
function Card({
  row,
  eventToken,
  variant = 'operations',
  collapseInfoWhenClosed = false,
  collapseInfoByDefault = false,
  ...header
}: RaceProgressCardProps & { row: RaceProgressRow }) {
  // The header and isFolded must share this one instance; with a second one, the switch and the
  // folding could disagree.
  const processing = useProcessPassings({
    eventToken,
    raceToken: row.raceToken,
    processPassings: row.processPassings,
  });
  const isDashboard = variant === 'dashboard';
  // With collapseInfoWhenClosed alone, a dashboard card opens once passings are processed and
  // folds when that stops. An `operations` card does not fold.
  const isFolded =
    isDashboard && (collapseInfoByDefault || (collapseInfoWhenClosed && !processing.processPassings));

  // `folded` is spread last so that its minHeight of 0 replaces the 276 of dashboardSize.
  return (
    <Box sx={{ ...surface, p: 2, ...(isDashboard && dashboardSize), ...(isFolded && folded) }}>
      <RaceProgressHeader
        {...header}
        row={row}
        eventToken={eventToken}
        isDashboard={isDashboard}
        processing={processing}
      />
      <Box
        className="race-progress-info"
        sx={{ flex: 1, display: 'grid', gridTemplateRows: '1fr', transition: 'grid-template-rows 200ms' }}
      >
        <Box sx={{ minHeight: 0, overflow: 'hidden', alignSelf: 'center' }}>
          <RaceFigures row={row} />
        </Box>
      </Box>
    </Box>
  );
}

/** The checkpoint card beside this card gets the same height, and needs room for five checkpoints. */
const dashboardSize = {
  boxSizing: 'border-box',
  maxWidth: 600,
  minHeight: 276,
  display: 'flex',
  flexDirection: 'column',
};

/**
 * CSS can animate a grid row between 0fr and 1fr, but not a height of auto. The content must
 * stretch here: centred, as in the open card, it would keep its own height instead of following
 * the row. The selectors rely on the class name set in Card. Focus opens the card too, so that the
 * figures can be reached by keyboard.
 */
const folded = {
  minHeight: 0,
  '& .race-progress-info': { gridTemplateRows: '0fr' },
  '& .race-progress-info > *': { alignSelf: 'stretch' },
  '&:not(:hover, :focus-within)': { opacity: 0.85 },
  '&:hover .race-progress-info, &:focus-within .race-progress-info': { gridTemplateRows: '1fr' },
};

/**
 * The minimum of 0 lets a column become narrower than its content, so a long name is cut off
 * instead of widening the card.
 */
const leaderList = {
  display: 'grid',
  gridTemplateColumns: 'repeat(2, minmax(0, 1fr))',
  gap: 1,
  m: 0,
  mt: 1.5,
  p: 0,
  listStyle: 'none',
};

/** Memoized, because the clock on the card renders every second. */
const RaceFigures = memo(function RaceFigures({ row }: { row: RaceProgressRow }) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const { eventConfig } = useAppConfiguration();
  const leaderProps = {
    genderMapping: eventConfig?.gender_mapping,
    timekeeping: eventConfig?.timekeeping,
    onOpenParticipant: openLeader,
  };
  // Falsy when there is nothing to report, in which case the line below the tiles is left out.
  const excluded = excludedText(t, row);

  // One leader is enough to show the list; the other gender's card then holds a dash. Arrows stand
  // between the tiles, so none precedes the first. Each tile's stage is also the key of its colour
  // in the palette.
  return (
    <>
      {(row.femaleLeader || row.maleLeader) && (
        <Box component="ul" sx={leaderList}>
          <li>
            <RaceLeaderCard leader={row.femaleLeader} targetGender="female" {...leaderProps} />
          </li>
          <li>
            <RaceLeaderCard leader={row.maleLeader} targetGender="male" {...leaderProps} />
          </li>
        </Box>
      )}
      <Box sx={{ display: 'flex', alignItems: 'center', mt: 0.5 }}>
        {statusTilesOf(row).map(({ stage, label, count, percent }, index) => (
          <Fragment key={stage}>
            {index > 0 && (
              <ArrowForward sx={{ color: 'text.disabled', display: { xs: 'none', sm: 'block' } }} />
            )}
            <StatusCountTile
              label={t(label)}
              count={count}
              percent={percent}
              color={palette.participantStatusColors[stage]}
            />
          </Fragment>
        ))}
      </Box>
      {excluded && (
        <Typography variant="body2" sx={{ color: 'text.secondary', textAlign: 'center' }}>
          {excluded}
        </Typography>
      )}
    </>
  );
});

/**
 * A leader without a name carries a dash for display. It is turned back into null here, or the
 * participant would be opened under the name "—".
 */
function openLeader({ participantToken, bib, name }: RaceLeader): void {
  openParticipant({ participant_token: participantToken, bib, name: name === '—' ? null : name });
}
