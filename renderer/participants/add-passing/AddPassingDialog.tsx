import type { SvgIconComponent } from '@mui/icons-material';
import CalendarIcon from '@mui/icons-material/CalendarMonthOutlined';
import FlagIcon from '@mui/icons-material/FlagOutlined';
import InfoIcon from '@mui/icons-material/InfoOutlined';
import ClockIcon from '@mui/icons-material/ScheduleOutlined';
import TimerIcon from '@mui/icons-material/TimerOutlined';
import { Button, InputAdornment, Stack, TextField, Typography } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { ChoiceField } from '../../ui/dialogs/ChoiceField';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { HintIcon } from '../../ui/dialogs/HintIcon';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import { TimeOfDayMaskedInput } from '../../ui/inputs/TimeOfDayMaskedInput';
import { participantMenuLabel } from '../participantOperations';
import type { AddPassingForm } from './addPassingModel';
import { RaceTimeInput } from './RaceTimeInput';
import { raceTimeInputPattern } from './raceTimeText';
import { useAddPassing, type AddPassingProps } from './useAddPassing';

/** The operator enters the time of day or the race time. */
export function AddPassingDialog({ open, ...props }: AddPassingProps & { open: boolean }) {
  const { t } = useTranslation();
  const dialog = useAddPassing(props);
  const { form, errors, timing } = dialog;
  const format = raceTimeInputPattern(timing.timekeeping);
  const marks = (name: keyof AddPassingForm) => ({
    error: Boolean(errors[name]),
    helperText: errors[name] && t(errors[name], { format }),
  });

  return (
    <FormDialog
      open={open}
      title={`${t('Add new passing')} · ${participantMenuLabel(props.participant)}`}
      width={500}
      onClose={dialog.close}
      onSubmit={dialog.save}
      saving={dialog.isSaving}
    >
      <Typography sx={{ color: 'text.secondary', mb: 3 }}>
        {t('Manually add a passing for the participant.')} <LearnMore page="participant-passings" />
      </Typography>
      <Stack spacing={2.5}>
        <Stack direction="row" spacing={2}>
          <TextField
            fullWidth
            autoFocus
            label={`${t('Date')} *`}
            placeholder={t('DD.MM.YYYY')}
            value={form.date}
            onChange={(event) => dialog.setClock({ date: event.target.value })}
            slotProps={{ input: { ...startIcon(CalendarIcon), inputComponent: DateMaskedInput } }}
            {...marks('date')}
          />
          <TextField
            fullWidth
            label={`${t('Time')} *`}
            placeholder="HH:MM:SS"
            value={form.time}
            onChange={(event) => dialog.setClock({ time: event.target.value })}
            slotProps={{
              input: {
                ...startIcon(ClockIcon),
                inputComponent: TimeOfDayMaskedInput,
                endAdornment: (
                  <Button size="small" variant="text" onClick={dialog.setNow} sx={{ minWidth: 0 }}>
                    {t('NOW')}
                  </Button>
                ),
              },
            }}
            {...marks('time')}
          />
        </Stack>
        <TextField
          label={t('Race time')}
          placeholder={format}
          value={form.raceTime}
          disabled={timing.start === null}
          onChange={(event) => dialog.setRaceTime(event.target.value)}
          slotProps={{
            htmlInput: { timekeeping: timing.timekeeping },
            input: {
              ...startIcon(TimerIcon),
              inputComponent: RaceTimeInput,
              endAdornment: timing.start === null && (
                <HintIcon icon={InfoIcon} text={t('Race start time is not set')} size={20} />
              ),
            },
          }}
          {...marks('raceTime')}
        />
        {timing.isTimeTrial && (
          <TextField
            type="number"
            label={`${t('Lap number')} *`}
            value={form.lap}
            onChange={(event) => dialog.setLap(event.target.value)}
            slotProps={{ htmlInput: { min: 1 } }}
            error={Boolean(errors.lap)}
            helperText={t(errors.lap ?? 'Laps are numbered by their time.')}
          />
        )}
        <ChoiceField
          label={`${t('Checkpoint & lap')} *`}
          icon={FlagIcon}
          options={dialog.options}
          value={form.checkpoint?.value ?? null}
          onChange={dialog.setCheckpoint}
          {...marks('checkpoint')}
        />
      </Stack>
    </FormDialog>
  );
}

function startIcon(Icon: SvgIconComponent) {
  return {
    startAdornment: (
      <InputAdornment position="start">
        <Icon fontSize="small" />
      </InputAdornment>
    ),
  };
}
