import { Autocomplete, Box, InputAdornment, TextField } from '@mui/material';
import type { TFunction } from 'i18next';
import { COUNTRY_FLAG_IMAGES } from '../../grids/columns/countryFlags';
import { useTypedChoice } from '../../shell/dialogs/useTypedChoice';
import { COUNTRY_LIST, type Country } from './countries';

interface CountryPickerProps<Name extends string> {
  t: TFunction;
  /** The field of the form that holds the chosen country. */
  name: Name;
  formValues: Partial<Record<Name, Country | null>>;
  handleOnChange: (name: Name, country: Country | null) => void;
  width?: number | string;
  size?: 'small' | 'medium';
}

/** Chooses a country by its name; its flag helps to see that it is the right one. */
export function CountryPicker<Name extends string>(props: CountryPickerProps<Name>) {
  const { t, name, formValues, handleOnChange, width, size = 'medium' } = props;
  const typedChoice = useTypedChoice();
  const chosen: Country | null = formValues[name] ?? null;
  return (
    <Autocomplete
      autoHighlight
      {...typedChoice}
      size={size}
      options={COUNTRY_LIST}
      value={chosen}
      isOptionEqualToValue={(option, value) => option.code === value.code}
      getOptionLabel={({ label }) => label}
      onChange={(_, country) => handleOnChange(name, country)}
      sx={{ width }}
      renderOption={({ key, ...option }, country) => (
        <Box key={key} component="li" {...option} sx={{ gap: 1 }}>
          <Flag code={country.code} />
          {`${country.label} (${country.code})`}
        </Box>
      )}
      renderInput={(field) => (
        <TextField
          {...field}
          label={t('Country')}
          slotProps={{
            ...field.slotProps,
            input: {
              ...field.slotProps.input,
              startAdornment: chosen && (
                <InputAdornment position="start">
                  <Flag code={chosen.code} />
                </InputAdornment>
              ),
            },
          }}
        />
      )}
    />
  );
}

function Flag({ code }: { code: string }) {
  return <img loading="lazy" width={22} src={COUNTRY_FLAG_IMAGES[code.toLowerCase()]} alt={`${code} flag`} />;
}
