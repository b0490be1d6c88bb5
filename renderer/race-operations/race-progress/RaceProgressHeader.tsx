/*
 * Draws the top of the race card: the state icon and name, the clock with its caption and badges,
 * the switch for passings processing and, if wanted, the reset button. useRaceClockSource supplies
 * the race's times and useClockNow the current time, and buildRaceClockDisplay turns both into the
 * text, colour and flashing of the clock. The processing state comes from the parent, and it
 * affects the icon, the clock and the reset button alike. A reset has to be confirmed in a dialog
 * first.
 */
import RestartAlt from '@mui/icons-material/RestartAltRounded';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import CircularProgress from '@mui/material/CircularProgress';
import IconButton from '@mui/material/IconButton';
import { keyframes, useTheme } from '@mui/material/styles';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { RaceProgressRow } from '../../domain/results/raceProgress';
import {
  buildRaceClockDisplay,
  parseClockTimestamp,
  raceClockLabel,
  shouldShowRaceClockLabel,
} from '../../domain/rules/raceClock';
import { raceStateText } from '../../domain/rules/raceRecord';
import { raceStatusColor } from '../../domain/rules/raceStatusColor';
import { tabIcon } from '../../tabs/areaIcons';
import { openRaceDashboard } from '../../tabs/openTabs';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { useClockNow } from '../race-clock/useClockNow';
import { useRaceClockSource } from '../race-clock/useRaceClockSource';
import type { useProcessPassings } from './useProcessPassings';
import { useResetRace } from './useResetRace';

interface RaceProgressHeaderProps {
  row: RaceProgressRow;
  /**
   * Without an event token the switch is disabled, because a change could not be assigned to an
   * event.
   */
  eventToken: string | null | undefined;
  isDashboard: boolean;
  /**
   * Owned by the card, which also folds its figures by it. The header only reads it and calls
   * `change`.
   */
  processing: ReturnType<typeof useProcessPassings>;
  showResetAction?: boolean;
  headerAction?: ReactNode;
  onResetSuccess?: () => unknown;
}

const line = { display: 'flex', alignItems: 'center', gap: 1 };
/** As high as the caption beside it, so that the card keeps its height when the badge appears. */
const badge = { height: 20 };
/**
 * Only the middle is given, so CSS uses the element's own opacity at both ends. Over the 1s of the
 * animation the clock fades to a quarter and comes back.
 */
const flash = keyframes`50% { opacity: 0.25; }`;

/** Renders every second. */
export function RaceProgressHeader({
  row,
  eventToken,
  isDashboard,
  processing,
  showResetAction = false,
  headerAction,
  onResetSuccess,
}: RaceProgressHeaderProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { processPassings } = processing;
  const source = useRaceClockSource({ race: row.race, raceToken: row.raceToken });
  // The start is handed over in milliseconds, a plain number that stays equal between renders as
  // long as the start does. It is undefined if there is no start that can be parsed.
  const now = useClockNow(parseClockTimestamp(source.raceStartTimestamp)?.getTime());
  // processingPassings follows the spread so that the switch's current value wins over one of the
  // same name in the source.
  const clock = buildRaceClockDisplay({
    ...source,
    processingPassings: processPassings,
    theme,
    now,
  });
  const { timerMode, isRaceStarted, timerColor } = clock.timerState;
  // Has to come after the clock, because the rules for the caption need the timer mode derived
  // there.
  const labelInputs = { ...source, processingPassings: processPassings, timerMode };
  // False if the rules want no caption. The badges beside it do not depend on this.
  const caption = shouldShowRaceClockLabel(labelInputs) && raceClockLabel({ t, ...labelInputs });

  // The clock source's start takes precedence, and the row's own is used only if that is missing.
  // The text serves as the icon's tooltip.
  const stateText = t(
    raceStateText({
      process_passings: processPassings,
      start_timestamp: source.raceStartTimestamp ?? row.startTimestamp,
    }),
  );
  // Takes the icon from the tab types, so that a race looks the same here as on its dashboard's
  // tab.
  const Icon = tabIcon(
    row.timingFormat === 'TIME_TRIAL' ? TAB_TYPE.TT_RACE_DASHBOARD : TAB_TYPE.RACE_DASHBOARD,
  );
  // Built once for both uses below, as plain text or inside a button. A name longer than two lines
  // is cut off.
  const title = (
    <>
      <Tooltip title={stateText}>
        <Icon
          sx={{
            color: raceStatusColor(processPassings, isRaceStarted, theme),
            fontSize: isDashboard ? 28 : 22,
          }}
        />
      </Tooltip>
      <Typography
        component="h2"
        sx={{
          fontSize: isDashboard ? '1.25rem' : '1rem',
          fontWeight: 700,
          lineHeight: 1.25,
          display: '-webkit-box',
          WebkitBoxOrient: 'vertical',
          WebkitLineClamp: 2,
          overflow: 'hidden',
        }}
      >
        {row.raceName}
      </Typography>
    </>
  );
  // A button centres its text by default, which would show in a name of two lines. The minWidth of
  // 0 lets the title shrink in favour of the clock.
  const titleLook = { ...line, minWidth: 0, textAlign: 'left' };

  // The title is a button only outside the dashboard, where it opens the race's dashboard, and
  // only if the race has a token. The automatic left margin keeps the clock at the right even when
  // it wraps. The timer's own colour is used only in overtime. The switch is locked while a change
  // is being saved, so that a second one cannot overtake it.
  return (
    // If there is an action button, a long name and the clock may not fit into one line.
    <Box sx={{ ...line, flexWrap: headerAction ? 'wrap' : 'nowrap' }}>
      <Box sx={{ ...line, flexGrow: 1, minWidth: 0 }}>
        {isDashboard || !row.race.race_token ? (
          <Box sx={titleLook}>{title}</Box>
        ) : (
          <ButtonBase
            sx={titleLook}
            onClick={() =>
              openRaceDashboard({
                race_token: row.raceToken,
                name: row.raceName,
                timing_format: row.timingFormat,
              })
            }
          >
            {title}
          </ButtonBase>
        )}
        {headerAction}
      </Box>
      <Box sx={{ ...line, flexShrink: 0, ml: 'auto' }}>
        <Box sx={{ textAlign: 'right' }}>
          <Box sx={{ display: 'flex', justifyContent: 'flex-end', alignItems: 'center', gap: 0.5 }}>
            {caption && (
              <Typography
                variant="caption"
                sx={{ color: 'text.secondary', textTransform: 'uppercase', letterSpacing: 0.6 }}
              >
                {caption}
              </Typography>
            )}
            {clock.showOvertimeBadge && <Chip size="small" color="error" label={t('Overtime')} sx={badge} />}
            {source.hasActivePause && <Chip size="small" color="warning" label={t('Paused')} sx={badge} />}
          </Box>
          <Typography
            role="timer"
            sx={{
              color: clock.showOvertimeBadge ? timerColor : 'text.primary',
              fontSize: isDashboard ? '2rem' : '1.35rem',
              fontWeight: 700,
              lineHeight: 1.1,
              fontVariantNumeric: 'tabular-nums',
              animation: clock.isFlashing ? `${flash} 1s infinite` : undefined,
            }}
          >
            {clock.displayTime}
          </Typography>
        </Box>
        <Tooltip title={t('Process passings')}>
          <Switch
            checked={processPassings}
            disabled={!eventToken || processing.isSaving}
            onChange={(_event, checked) => void processing.change(checked)}
            slotProps={{ input: { 'aria-label': t('Process passings') } }}
          />
        </Tooltip>
        {showResetAction && (
          <ResetRaceButton
            eventToken={eventToken}
            raceToken={row.raceToken}
            disabled={processPassings}
            onSuccess={onResetSuccess}
          />
        )}
      </Box>
    </Box>
  );
}

interface ResetRaceButtonProps {
  eventToken: string | null | undefined;
  raceToken: string;
  /**
   * Set while passings are processed, so the operator has to switch that off before a reset.
   */
  disabled: boolean;
  onSuccess?: () => unknown;
}

/**
 * Takes a reset through its steps: `ask` opens the dialog, `cancel` closes it, and `reset` runs
 * when the operator accepts. The remaining props, both tokens and onSuccess, are handed to
 * useResetRace as they are. While the reset runs, the button is disabled and shows a spinner, and
 * the dialog is marked as loading.
 */
function ResetRaceButton({ disabled, ...race }: ResetRaceButtonProps) {
  const { t } = useTranslation();
  const { isAsking, deletedPassings, isResetting, ask, cancel, reset } = useResetRace(race);
  // A disabled button fires no pointer events, so the tooltip needs the span around it to react to
  // the mouse. In the dialog, deletedPassings is appended to the translated text without a
  // separator, so it has to bring its own.
  return (
    <>
      <Tooltip title={t('Reset race')}>
        <span>
          <IconButton
            aria-label={t('Reset race')}
            disabled={disabled || !race.raceToken || isResetting}
            onClick={ask}
          >
            {isResetting ? <CircularProgress size={20} color="inherit" /> : <RestartAlt />}
          </IconButton>
        </span>
      </Tooltip>
      <ConfirmationDialog
        open={isAsking}
        handleClose={cancel}
        handleAccept={() => void reset()}
        isLoading={isResetting}
        title={t('Reset race?')}
        description={
          t(
            'This deletes all passings for this race, resets participants back to NOT_STARTED, and clears the race start/checkered timestamps.',
          ) + deletedPassings
        }
      />
    </>
  );
}
