import Autocomplete from '@mui/material/Autocomplete';
import FormControlLabel from '@mui/material/FormControlLabel';
import MenuItem from '@mui/material/MenuItem';
import Switch from '@mui/material/Switch';
import TextField from '@mui/material/TextField';
import { useTranslation } from 'react-i18next';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { unchosenMatches } from '../../ui/dialogs/unchosenMatches';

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
  return (
    <Autocomplete
      multiple
      fullWidth
      disableCloseOnSelect
      size="small"
      disabled={disabled}
      options={options}
      value={value.flatMap((picked) => options.find((option) => option.value === picked) ?? [])}
      filterOptions={unchosenMatches((option) => value.includes(option.value))}
      onChange={(_event, picked) => onChange(picked.map((option) => option.value))}
      getOptionKey={(option) => option.value}
      isOptionEqualToValue={(option, picked) => option.value === picked.value}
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
