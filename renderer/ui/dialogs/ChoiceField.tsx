import type { SvgIconComponent } from '@mui/icons-material';
import Autocomplete from '@mui/material/Autocomplete';
import InputAdornment from '@mui/material/InputAdornment';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import { useTranslation } from 'react-i18next';
import { singleChoiceFilter } from './choiceFilters';
import { useTypedChoice } from './useTypedChoice';

export interface Choice {
  label: string;
  value: string;
}

type ChoiceFieldProps = Pick<
  TextFieldProps,
  'label' | 'placeholder' | 'error' | 'helperText' | 'autoFocus' | 'disabled' | 'size'
> & {
  options: readonly Choice[];
  value: string | null;
  icon?: SvgIconComponent;
  onChange: (value: string | null) => void;
};

export function ChoiceField({
  options,
  value,
  icon: Icon,
  onChange,
  disabled,
  size,
  ...field
}: ChoiceFieldProps) {
  const { t } = useTranslation();
  const typedChoice = useTypedChoice();
  return (
    <Autocomplete
      fullWidth
      {...typedChoice}
      disabled={disabled}
      size={size}
      options={options}
      value={value || null}
      getOptionKey={(option) => option.value}
      getOptionValue={(option) => option.value}
      onChange={(_event, chosen) => onChange(chosen)}
      filterOptions={singleChoiceFilter((option) => option.value === value)}
      noOptionsText={t('No_results_found')}
      renderInput={({ slotProps, ...params }) => (
        <TextField
          {...params}
          {...field}
          slotProps={{
            ...slotProps,
            input: {
              ...slotProps.input,
              startAdornment: Icon && (
                <InputAdornment position="start">
                  <Icon fontSize="small" />
                </InputAdornment>
              ),
            },
          }}
        />
      )}
    />
  );
}
