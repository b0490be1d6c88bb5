/*
 * Shows one tile in the toolbar of a laps race: the leader's lap progress, or the checkered flag
 * with the winner. `state.checkered` alone selects the tile. The flag tile can also finish the
 * race or, after a confirmation, clear the winner; both actions come from the parent, which owns
 * the race state. The tile itself keeps only the state of its dialog.
 */
import CloseIcon from '@mui/icons-material/CloseRounded';
import TrophyIcon from '@mui/icons-material/EmojiEvents';
import FlagIcon from '@mui/icons-material/Flag';
import FinishIcon from '@mui/icons-material/SportsScore';
import { alpha, Box, Fab, IconButton, LinearProgress, Tooltip, Typography, useTheme } from '@mui/material';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { leaderProgress, type LapsRaceState } from './lapsProgressModel';

/**
 * The two actions report progress differently. The flag tile awaits `onClearWinner` to know when
 * to close its dialog, but it does not await `onFinishRace` and relies on `isFinishingRace`.
 */
interface RaceActions {
  onClearWinner: () => Promise<void>;
  onFinishRace: () => Promise<void>;
  isFinishingRace: boolean;
}

/**
 * Shared by both tiles so that the toolbar keeps its height when the flag replaces the leader.
 */
const TILE = { height: 40, px: 1, border: 1, borderColor: 'divider', borderRadius: 1, alignItems: 'center' };

/** Shows the leader's progress, or the winner after the checkered flag. */
export function LapsRaceProgressHeader({ state, ...actions }: RaceActions & { state: LapsRaceState }) {
  return state.checkered ? <FlagTile {...state.checkered} {...actions} /> : <LeaderTile state={state} />;
}

function LeaderTile({ state }: { state: LapsRaceState }) {
  const { t } = useTranslation();
  // With 23 laps of 20, the text is "20 / 20" and the bar is full. Without a target, 6 laps give
  // "6" and a null percent, shown as an indeterminate bar. Before the first lap the text is empty,
  // so the message below takes its place.
  const { text, percent } = leaderProgress(state);
  return (
    <Tooltip title={state.targetLaps > 0 ? t('Leader laps vs target') : t('Laps completed by race leader')}>
      <Box role="group" sx={{ ...TILE, display: 'grid', alignContent: 'center', gap: 0.25, minWidth: 96 }}>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
          <FlagIcon sx={{ fontSize: 16 }} />
          <Typography variant={text ? 'body2' : 'caption'} sx={{ fontWeight: text ? 700 : undefined }}>
            {text || t('No laps recorded')}
          </Typography>
        </Box>
        <LinearProgress
          aria-label={t('Laps')}
          variant={percent === null ? 'indeterminate' : 'determinate'}
          value={percent ?? undefined}
        />
      </Box>
    </Tooltip>
  );
}

function FlagTile(props: NonNullable<LapsRaceState['checkered']> & RaceActions) {
  const { winnerLabel, lap, isFinishingRace } = props;
  const { t } = useTranslation();
  const gold = useTheme().palette.rankColors.first;
  // An empty label means that there is no winner to name, for example after a disqualification, so
  // the trophy gives way to a plain finish icon. This local name hides the imported `FlagIcon`
  // within the tile.
  const FlagIcon = winnerLabel ? TrophyIcon : FinishIcon;
  const [isAsking, setAsking] = useState(false);
  const [isClearing, setClearing] = useState(false);
  // Serves as both tooltip and accessible name, because the button has just an icon.
  const finishLabel = isFinishingRace
    ? t('lapsRaceProgress.finishButtonLoading')
    : t('lapsRaceProgress.finishButtonLabel');

  // The dialog stays open in its loading state until the parent has cleared the winner, and closes
  // only then.
  async function clearWinner(): Promise<void> {
    setClearing(true);
    await props.onClearWinner();
    setClearing(false);
    setAsking(false);
  }

  // The clear button is made transparent instead of being removed, so keyboard focus can still
  // reach it and reveal it through `:focus-within`. Without pointer events, a tap can't hit it
  // while it is invisible. The span around the finish button gives the tooltip an element that
  // still receives events when the button is disabled. `lap` is compared with null, so that a lap
  // 0 would still be shown.
  return (
    <>
      <Box
        sx={{
          ...TILE,
          display: 'flex',
          gap: 0.75,
          borderColor: gold,
          bgcolor: alpha(gold, 0.08),
          '&:not(:hover, :focus-within) .clear-winner': { opacity: 0, pointerEvents: 'none' },
        }}
      >
        <FlagIcon fontSize="small" sx={{ color: gold }} />
        <Tooltip describeChild title={winnerLabel && t('Winner: {{label}}', { label: winnerLabel })}>
          <Box sx={{ display: 'grid', maxWidth: 180 }}>
            {winnerLabel && (
              <Typography noWrap variant="body2" sx={{ fontWeight: 700, lineHeight: 1.2 }}>
                {winnerLabel}
              </Typography>
            )}
            {lap !== null && (
              <Typography
                noWrap
                variant="caption"
                sx={{ color: winnerLabel && 'text.secondary', lineHeight: 1.2 }}
              >
                {t('Checkered on lap {{lap}}', { lap })}
              </Typography>
            )}
          </Box>
        </Tooltip>
        {props.canFinish && (
          <Tooltip describeChild title={finishLabel}>
            <span>
              <Fab
                color="primary"
                aria-label={finishLabel}
                disabled={isFinishingRace}
                onClick={() => void props.onFinishRace()}
                sx={{ width: 28, height: 28, minHeight: 0, zIndex: 0, boxShadow: 0 }}
              >
                <FinishIcon fontSize="small" />
              </Fab>
            </span>
          </Tooltip>
        )}
        <Tooltip title={t('Clear winner')}>
          <IconButton className="clear-winner" size="small" onClick={() => setAsking(true)}>
            <CloseIcon fontSize="inherit" />
          </IconButton>
        </Tooltip>
      </Box>
      <ConfirmationDialog
        open={isAsking}
        title={t('Remove winner')}
        description={t('lapsRaceProgress.clearWinnerConfirmation')}
        isLoading={isClearing}
        handleAccept={() => void clearWinner()}
        handleClose={() => setAsking(false)}
      />
    </>
  );
}
