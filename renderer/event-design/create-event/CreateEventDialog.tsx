import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import InputAdornment from '@mui/material/InputAdornment';
import Stack from '@mui/material/Stack';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FormDialog } from '../../ui/dialogs/FormDialog';
import { LearnMore } from '../../ui/dialogs/LearnMore';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import type { NewEventDetails } from './createEventModel';
import { useCreateEvent, type CreateEventDialogProps } from './useCreateEvent';

/** Starts an event with the few facts that each one needs, and opens it. */
export function CreateEventDialog(props: CreateEventDialogProps) {
  const { t } = useTranslation();
  const { details, messages, isSaving, setField, save } = useCreateEvent(props);
  const field = (name: keyof NewEventDetails, hint?: string): TextFieldProps => ({
    fullWidth: true,
    name,
    value: details[name],
    error: messages[name] !== '',
    helperText: messages[name] ? t(messages[name]) : hint,
    onChange: (event) => setField(name, event.target.value),
  });
  const icon = (content: ReactNode) => ({
    startAdornment: <InputAdornment position="start">{content}</InputAdornment>,
  });

  return (
    <FormDialog
      open={props.open}
      title={t('Create a new event from scratch')}
      width={560}
      onClose={props.handleClose}
      onSubmit={save}
      saving={isSaving}
    >
      <Typography sx={{ color: 'text.secondary', mb: 3 }}>
        {t('Enter your new event name and date. You can modify this information later.')}{' '}
        <LearnMore page="create-event" />
      </Typography>
      <Stack spacing={2.5}>
        <TextField label={`${t('Name')} *`} autoFocus {...field('eventName')} />
        <Stack direction={{ xs: 'column', sm: 'row' }} spacing={2.5}>
          <TextField label={t('Edition')} {...field('eventEdition')} />
          <TextField
            label={`${t('Start date')} *`}
            placeholder={t('DD.MM.YYYY')}
            slotProps={{
              input: { inputComponent: DateMaskedInput, ...icon(<CalendarMonthOutlined />) },
            }}
            {...field('eventDate')}
          />
        </Stack>
        <TextField
          label={t('Event location')}
          slotProps={{ input: icon(<PlaceOutlined />) }}
          {...field('eventLocation', t('Optional. Example: Rio de Janeiro, Brazil'))}
        />
      </Stack>
    </FormDialog>
  );
}
