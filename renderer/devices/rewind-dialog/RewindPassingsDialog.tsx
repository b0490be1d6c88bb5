/*
 * Collects a start and an end as four text fields and passes them on as one window. Typing changes
 * the form state and clears the problem of that field, and submitting checks the whole form
 * through rewindProblems before rewindWindowOf builds the window. The dialog neither sends the
 * command nor closes itself: the parent does both through handleAccept, isLoading and open.
 */
import CalendarTodayOutlined from '@mui/icons-material/CalendarTodayOutlined';
import FastRewindOutlined from '@mui/icons-material/FastRewindOutlined';
import ScheduleOutlined from '@mui/icons-material/ScheduleOutlined';
import Box from '@mui/material/Box';
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import { TimeOfDayMaskedInput } from '../../ui/inputs/TimeOfDayMaskedInput';
import { showInfoToast } from '../../ui/toasts/toasts';
import { EMPTY_REWIND_FORM, rewindProblems, rewindWindowOf, type RewindWindow } from './rewindModel';

/**
 * The label is not part of these shared settings, because the initial and the end field differ in
 * it.
 */
const DATE = { placeholder: 'DD.MM.YYYY', inputComponent: DateMaskedInput, Icon: CalendarTodayOutlined };
const TIME = { placeholder: 'HH:MM:SS', inputComponent: TimeOfDayMaskedInput, Icon: ScheduleOutlined };
/**
 * Each name has to be a key of RewindForm, since it selects both the value and the problem of its
 * field. The constant assertion keeps the names as literal types, so the compiler checks this.
 */
const FIELDS = [
  { name: 'dateI', label: 'Initial date', ...DATE },
  { name: 'timeI', label: 'Initial time', ...TIME },
  { name: 'dateE', label: 'End date', ...DATE },
  { name: 'timeE', label: 'devices.rewindEndTime', ...TIME },
] as const;

interface RewindPassingsDialogProps {
  open: boolean;
  handleClose: () => void;
  /**
   * Called with a window only after the four fields have passed validation and the period is not
   * too long.
   */
  handleAccept: (window: RewindWindow) => void;
  isLoading: boolean;
}

/** Asks for a period whose readings the device will send again. */
export function RewindPassingsDialog({
  open,
  handleClose,
  handleAccept,
  isLoading,
}: RewindPassingsDialogProps) {
  const { t } = useTranslation();
  const [form, setForm] = useState(EMPTY_REWIND_FORM);
  // Has the same keys as the form, but holds messages. An empty string means that the field has no
  // problem, so the empty form also serves as the initial value here.
  const [problems, setProblems] = useState(EMPTY_REWIND_FORM);
  const [wasOpen, setWasOpen] = useState(open);
  // Resets the form during rendering, whenever open changes in either direction, so old input is
  // not displayed when the dialog opens again. Storing the new value of open first makes the
  // condition false in the next render; without that, rendering would repeat endlessly.
  if (wasOpen !== open) {
    setWasOpen(open);
    setForm(EMPTY_REWIND_FORM);
    setProblems(EMPTY_REWIND_FORM);
  }

  function submit() {
    const found = rewindProblems(form);
    // Stored even if nothing was found, which removes the messages of an earlier attempt.
    setProblems(found);
    if (Object.values(found).some(Boolean)) return;
    // Null means that each field is valid by itself but the period is too long. No single field is
    // to blame, so a toast reports it and the input stays for correction.
    const window = rewindWindowOf(form);
    if (window) handleAccept(window);
    else showInfoToast('The time difference between the selected timestamps exceeds 24 hours.');
  }

  return (
    <FormDialog
      open={open}
      title={t('Rewind passings')}
      icon={FastRewindOutlined}
      width={460}
      onClose={handleClose}
      onSubmit={submit}
      submitLabel="Rewind"
      savingLabel="Rewinding..."
      saving={isLoading}
    >
      <Typography sx={{ color: 'text.secondary', mb: 3 }}>
        {t('Bring back and analyze previously recorded passings.')}{' '}
        <LearnMore page="timing-devices-integration/rewind-passings" />
      </Typography>
      <Box sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 2.5 }}>
        {FIELDS.map(({ name, label, placeholder, inputComponent, Icon }) => (
          <TextField
            key={name}
            name={name}
            label={`${t(label)} *`}
            placeholder={t(placeholder)}
            autoFocus={name === 'dateI'}
            value={form[name]}
            error={problems[name] !== ''}
            helperText={t(problems[name])}
            onChange={({ target: { value } }) => {
              setForm((current) => ({ ...current, [name]: value }));
              // The message disappears on the first keystroke, and the field is not checked again
              // until the next submit.
              setProblems((current) => ({ ...current, [name]: '' }));
            }}
            slotProps={{
              input: {
                inputComponent,
                startAdornment: (
                  <InputAdornment position="start">
                    <Icon fontSize="small" />
                  </InputAdornment>
                ),
              },
            }}
          />
        ))}
      </Box>
    </FormDialog>
  );
}
