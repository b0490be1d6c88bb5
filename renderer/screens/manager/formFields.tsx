import Autocomplete from '@mui/material/Autocomplete';
import FormControlLabel from '@mui/material/FormControlLabel';
import MenuItem from '@mui/material/MenuItem';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { multipleChoiceFilter } from '../../ui/dialogs/choiceFilters';

/** The manager is above all dialogs, so its menus need an even higher layer. */
const aboveManager = { zIndex: 'snackbar' };

interface FieldProps<Value> {
  label: string;
  value: Value;
  disabled?: boolean;
  onChange: (value: Value) => void;
}

export function MultiSelectField({
  label,
  help,
  options,
  value,
  disabled,
  onChange,
}: FieldProps<string[]> & { help: string; options: Choice[] }) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  return (
    <Autocomplete
      multiple
      fullWidth
      disableCloseOnSelect
      size="small"
      inputValue={text}
      // The library resets the text whenever the manager renders again, which would delete what the operator is typing.
      onInputChange={(_event, typed, reason) => reason !== 'reset' && setText(typed)}
      disabled={disabled}
      options={options}
      value={value}
      filterOptions={multipleChoiceFilter((option) => value.includes(option.value))}
      getOptionKey={(option) => option.value}
      getOptionValue={(option) => option.value}
      onChange={(_event, picked) => onChange(picked)}
      noOptionsText={t('No_results_found')}
      slotProps={{ popper: { sx: aboveManager }, listbox: { sx: { maxHeight: 240 } } }}
      renderInput={(params) => (
        <TextField {...params} label={label} placeholder={t('Select…')} helperText={help} />
      )}
    />
  );
}

interface SelectFieldProps<Value> extends FieldProps<Value> {
  options: readonly Value[];
  labelOf: (option: Value) => string;
}

export function SelectField<Value extends string | number>({
  label,
  options,
  labelOf,
  value,
  onChange,
}: SelectFieldProps<Value>) {
  return (
    <TextField
      select
      fullWidth
      size="small"
      label={label}
      value={value}
      onChange={(event) => onChange(event.target.value as Value)}
      slotProps={{ select: { MenuProps: { sx: aboveManager } } }}
    >
      {options.map((option) => (
        <MenuItem key={option} value={option}>
          {labelOf(option)}
        </MenuItem>
      ))}
    </TextField>
  );
}

export function SwitchField({ label, value, disabled, onChange }: FieldProps<boolean>) {
  return (
    <FormControlLabel
      label={label}
      disabled={disabled}
      control={<Switch checked={value} onChange={(_event, checked) => onChange(checked)} />}
      sx={{ flex: '0 0 44%', m: 0 }}
    />
  );
}
