/*
 * Renders the inputs for an event's name, edition, date and, if asked for, location; the create
 * and clone dialogs share them. The parent owns the values and messages, and each edit goes back
 * to it through setField under the field's key.
 */
import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined';
import PlaceOutlined from '@mui/icons-material/PlaceOutlined';
import InputAdornment from '@mui/material/InputAdornment';
import Stack from '@mui/material/Stack';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import type { NewEventDetails } from './createEventModel';

interface EventDetailsFieldsProps {
  details: NewEventDetails;
  /**
   * Has the same keys as the values. An empty string means that the field has no error.
   */
  messages: NewEventDetails;
  setField: (name: keyof NewEventDetails, value: string) => void;
  /**
   * The clone dialog leaves this out, so its location stays empty.
   */
  withLocation?: boolean;
}

/**
 * Returns props for the `input` slot as an object, so that the date field can spread them next to
 * its inputComponent.
 */
const icon = (content: ReactNode) => ({
  startAdornment: <InputAdornment position="start">{content}</InputAdornment>,
});

export function EventDetailsFields({ details, messages, setField, withLocation }: EventDetailsFieldsProps) {
  const { t } = useTranslation();
  // Builds the props that tie one input to its key. A message is translated here and takes the
  // place of the hint, which comes back once the message is an empty string.
  const field = (name: keyof NewEventDetails, hint?: string): TextFieldProps => ({
    fullWidth: true,
    name,
    value: details[name],
    error: messages[name] !== '',
    helperText: messages[name] ? t(messages[name]) : hint,
    onChange: (event) => setField(name, event.target.value),
  });
  return (
    <Stack spacing={2.5}>
      <TextField label={`${t('Name')} *`} autoFocus {...field('eventName')} />
      <Stack direction={{ xs: 'column', sm: 'row' }} spacing={2.5}>
        <TextField label={t('Edition')} {...field('eventEdition')} />
        <TextField
          label={`${t('Start date')} *`}
          placeholder={t('DD.MM.YYYY')}
          slotProps={{ input: { inputComponent: DateMaskedInput, ...icon(<CalendarMonthOutlined />) } }}
          {...field('eventDate')}
        />
      </Stack>
      {withLocation && (
        <TextField
          label={t('Event location')}
          slotProps={{ input: icon(<PlaceOutlined />) }}
          {...field('eventLocation', t('Optional. Example: Rio de Janeiro, Brazil'))}
        />
      )}
    </Stack>
  );
}
