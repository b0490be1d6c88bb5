/*
 * Provides the text field and the switch used by the settings cards. Both are bound to the form by
 * a field name: they show the form's value and send an edit with that single key to
 * settings.change. The text field also handles errors, date entry and the lock after publishing.
 */
import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined';
import LockOutlined from '@mui/icons-material/LockOutlined';
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import InputAdornment from '@mui/material/InputAdornment';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import Tooltip from '@mui/material/Tooltip';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { DateMaskedInput } from '../../ui/inputs/DateMaskedInput';
import type { EventSettingsForm } from './eventInfoInput';
import type { EventSettings } from './useEventSettings';

/**
 * Lists the form fields whose value fits the given type, so a switch cannot be bound to a text
 * field. Optional fields would add undefined to the union without the -? modifier, and NonNullable
 * lets nullable fields match.
 */
type FieldOf<Value> = {
  [Name in keyof EventSettingsForm]-?: NonNullable<EventSettingsForm[Name]> extends Value ? Name : never;
}[keyof EventSettingsForm];

interface SettingsTextProps {
  settings: EventSettings;
  name: FieldOf<string>;
  label: string;
  icon?: ReactNode;
  hint?: string;
  isDate?: boolean;
  maxLength?: number;
  autoFocus?: boolean;
  /** Why publishing locks the field. A field without a reason is never locked. */
  lockReason?: string;
}

export function SettingsText(props: SettingsTextProps) {
  const { settings, name, label, hint, isDate, maxLength, autoFocus, lockReason } = props;
  const { t } = useTranslation();
  const error = settings.errors[name];
  // A nullable field is shown as empty text, which keeps the input controlled.
  const value = settings.form[name] ?? '';
  // A date field uses the calendar icon even if another icon is passed.
  const icon = isDate ? <CalendarMonthOutlined /> : props.icon;
  // The status comes from the form, so the lock applies as soon as the form says PUBLISHED.
  const isLocked = lockReason !== undefined && settings.form.status === 'PUBLISHED';
  const lock = (
    <Tooltip title={lockReason}>
      <IconButton size="small">
        <LockOutlined fontSize="small" />
      </IconButton>
    </Tooltip>
  );
  // An error replaces the hint and is translated here, as settings.errors holds untranslated text;
  // the hint arrives already translated.
  return (
    <TextField
      fullWidth
      name={name}
      label={label}
      value={value}
      autoFocus={autoFocus}
      disabled={isLocked}
      error={Boolean(error)}
      helperText={error ? t(error) : hint}
      placeholder={isDate ? t('DD.MM.YYYY') : undefined}
      // A masked input also calls this handler when the operator has not typed anything, so unchanged values are
      // ignored.
      onChange={({ target }) => target.value !== value && settings.change({ [name]: target.value })}
      slotProps={{
        htmlInput: { maxLength },
        input: {
          ...(isDate && { inputComponent: DateMaskedInput }),
          startAdornment: icon && <InputAdornment position="start">{icon}</InputAdornment>,
          endAdornment: isLocked && lock,
        },
      }}
    />
  );
}

interface SettingsSwitchProps {
  settings: EventSettings;
  name: FieldOf<boolean>;
  label: string;
  disabled?: boolean;
}

/**
 * An undefined setting appears as off, and the first change stores an explicit true or false.
 */
export function SettingsSwitch({ settings, name, label, disabled }: SettingsSwitchProps) {
  return (
    <FormControlLabel
      label={label}
      disabled={disabled}
      sx={{ width: 'fit-content' }}
      control={
        <Switch
          checked={settings.form[name] ?? false}
          onChange={(_event, isOn) => settings.change({ [name]: isOn })}
        />
      }
    />
  );
}
