import Box from '@mui/material/Box';
import { alpha, keyframes, useTheme, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../../domain/generated/records';
import {
  buildRaceClockDisplay,
  raceClockLabel,
  shouldShowRaceClockLabel,
} from '../../../domain/rules/raceClock';
import { useRaceClockSource } from '../../race-clock/useRaceClockSource';
import { raceClockTooltip } from './raceClocksDockModel';

interface RaceClockTileProps {
  race: Race;
  now: number;
  ambient: boolean;
  index: number;
}

const breathe = keyframes`50% { transform: scale(1.01); filter: brightness(108%); }`;
const ambientLook = { boxShadow: 2, transform: 'translateX(4px) scale(0.985)', opacity: 0.94 };

export function RaceClockTile({ race, now, ambient, index }: RaceClockTileProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const source = useRaceClockSource({ race });
  const processingPassings = Boolean(source.resolvedRace?.process_passings);
  const clock = buildRaceClockDisplay({ ...source, processingPassings, theme, now });
  const state = { ...source, processingPassings, timerMode: clock.timerState.timerMode };
  const color = themeColorOf(clock.timerState.timerColor, theme);
  const tint = alpha(color, ambient ? 0.3 : 0.12);

  return (
    <Tooltip describeChild placement="left" title={t(raceClockTooltip(state))}>
      <Box
        component="li"
        sx={{
          px: 1,
          py: 0.5,
          borderRadius: 1,
          borderLeft: `3px solid ${color}`,
          background: `linear-gradient(${tint}, ${tint}), ${theme.palette.custom.modalBackground}`,
          transition: `transform 200ms ${28 * Math.min(index, 4)}ms, opacity 200ms ${28 * Math.min(index, 4)}ms`,
          animation: clock.isFlashing ? `${breathe} 1s infinite` : undefined,
          ...(ambient && ambientLook),
        }}
      >
        <Typography variant="body2" noWrap sx={{ fontWeight: 700 }}>
          {source.raceName || t('Unnamed race')}
        </Typography>
        <Typography
          role="timer"
          sx={{ fontFamily: 'monospace', fontSize: 20, fontWeight: 700, lineHeight: 1.2 }}
        >
          {clock.displayTime}
        </Typography>
        <Typography
          variant="caption"
          sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 0.75, color: 'text.secondary' }}
        >
          {shouldShowRaceClockLabel(state) && raceClockLabel({ t, ...state })}
          {clock.showOvertimeBadge && (
            <Box component="b" sx={{ color: 'error.light' }}>
              {t('OT')}
            </Box>
          )}
          {source.hasActivePause && (
            <Box component="b" sx={{ color: 'warning.main' }}>
              {t('Paused')}
            </Box>
          )}
        </Typography>
      </Box>
    </Tooltip>
  );
}

/** Some race states have a colour name instead of a CSS colour. */
function themeColorOf(color: string, { palette }: Theme): string {
  const words: Partial<Record<string, string>> = {
    green: palette.success.main,
    orange: palette.warning.main,
    grey: palette.grey[500],
  };
  return words[color] ?? color;
}
