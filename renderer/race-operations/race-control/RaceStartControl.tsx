import AlarmIcon from '@mui/icons-material/AlarmRounded';
import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined';
import NowIcon from '@mui/icons-material/ScheduleRounded';
import { IconButton, InputAdornment, keyframes, Stack, TextField, Tooltip } from '@mui/material';
import { useState, type KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import { TimeOfDayMaskedInput } from '../../ui/inputs/TimeOfDayMaskedInput';
import { ToolbarButton } from '../../ui/ToolbarButton';
import { useRaceStart, type RaceStartProps } from './useRaceStart';

const pulse = keyframes({ '50%': { transform: 'scale(1.06)' } });

/** Error messages float over the grid, so that they do not move the toolbar. */
const floatingMessage = {
  '& .MuiFormHelperText-root': {
    position: 'absolute',
    top: '100%',
    zIndex: 'appBar',
    m: 0,
    mt: 0.5,
    px: 1,
    py: 0.5,
    borderRadius: 1,
    boxShadow: 3,
    bgcolor: 'custom.menuBackground',
  },
};

export function RaceStartControl(props: RaceStartProps) {
  const { t } = useTranslation();
  const start = useRaceStart(props);
  const { entry, errors, isNow, isLocked } = start;
  const setLabel = start.isBulk ? t('Set gun time for open races') : t('Set race start time');

  function setByEnter(event: KeyboardEvent): void {
    const isTyping = event.target instanceof HTMLInputElement;
    if (event.key === 'Enter' && isTyping && start.canSet) void start.set(event);
  }

  return (
    <Stack direction="row" spacing={1} sx={{ alignItems: 'flex-start' }} onKeyDown={setByEnter}>
      {!start.isBulk && <StartDateField start={start} />}
      <TextField
        size="small"
        label={t('Start time')}
        placeholder="HH:MM:SS"
        value={entry.time}
        disabled={isLocked}
        error={errors.time !== ''}
        helperText={errors.time && t(errors.time)}
        onChange={(event) => start.change('time', event.target.value)}
        sx={{ width: 160, ...floatingMessage }}
        slotProps={{
          // Some translations do not fit beside the "Now" button.
          inputLabel: { shrink: true },
          input: {
            inputComponent: TimeOfDayMaskedInput,
            endAdornment: (
              <InputAdornment position="end">
                <Tooltip describeChild title={t('Now')}>
                  <span>
                    <IconButton
                      size="small"
                      edge="end"
                      aria-label={t('Now')}
                      aria-pressed={isNow}
                      disabled={!start.isEnabled || start.isBusy}
                      onClick={start.toggleNow}
                      sx={
                        isNow
                          ? {
                              bgcolor: 'primary.main',
                              color: 'primary.contrastText',
                              animation: `${pulse} 1.6s infinite`,
                              '&:hover': { bgcolor: 'primary.dark' },
                            }
                          : undefined
                      }
                    >
                      <NowIcon fontSize="small" />
                    </IconButton>
                  </span>
                </Tooltip>
              </InputAdornment>
            ),
          },
        }}
      />
      <Tooltip describeChild title={setLabel}>
        <span style={{ marginTop: 2 }}>
          <ToolbarButton
            aria-label={setLabel}
            isBusy={start.isBusy}
            disabled={!start.canSet}
            onClick={(event) => void start.set(event)}
          >
            <AlarmIcon />
          </ToolbarButton>
        </span>
      </Tooltip>
    </Stack>
  );
}

/**
 * If the race starts today, the field shows only an icon. Any other date is visible, because it may be left over from a
 * rehearsal.
 */
function StartDateField({ start }: { start: ReturnType<typeof useRaceStart> }) {
  const { t } = useTranslation();
  const [isHovered, setHovered] = useState(false);
  const [isFocused, setFocused] = useState(false);
  const { date } = start.entry;
  const error = start.errors.date;
  const isSettled = start.isToday && !start.isOtherDate && error === '';
  const isWide = !start.isLocked && (isHovered || isFocused || !isSettled);
  const isOnlyTimeTyped = start.canSet && !start.isOtherDate;
  const message = error ? t(error) : isOnlyTimeTyped && date && !start.isToday ? t('Not today') : '';

  // A tooltip would cover the message below the field.
  const tooltip = message ? '' : [t('raceStart.date'), date].filter(Boolean).join(' - ');

  return (
    <Tooltip describeChild title={tooltip}>
      <TextField
        size="small"
        label={isWide ? t('raceStart.date') : undefined}
        placeholder={t('DD.MM.YYYY')}
        value={date}
        disabled={start.isLocked}
        error={error !== ''}
        helperText={message}
        onChange={(event) => start.change('date', event.target.value)}
        onMouseEnter={() => setHovered(true)}
        onMouseLeave={() => setHovered(false)}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        sx={{
          ...floatingMessage,
          width: isWide ? 150 : 48,
          transition: 'width 150ms',
          '& input': { opacity: isWide ? 1 : 0, fontSize: 14.5, height: '1.4375rem' },
          '& .MuiInputBase-root': { pr: 0 },
          '& .MuiFormHelperText-root:not(.Mui-error)': { color: 'warning.main' },
        }}
        slotProps={{
          htmlInput: { 'aria-label': t('raceStart.date') },
          input: {
            inputComponent: DateMaskedInput,
            startAdornment: (
              <InputAdornment position="start">
                <CalendarIcon fontSize="small" />
              </InputAdornment>
            ),
          },
        }}
      />
    </Tooltip>
  );
}
