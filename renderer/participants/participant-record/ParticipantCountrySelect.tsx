import { Autocomplete, Box, InputAdornment, TextField } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { COUNTRY_FLAG_IMAGES } from '../../grids/columns/countryFlags';
import { useTypedChoice } from '../../ui/dialogs/useTypedChoice';
import { COUNTRY_LIST } from '../form/countries';
import type { EditedParticipantForm } from './ParticipantTextField';

interface ParticipantCountrySelectProps {
  state: EditedParticipantForm;
  size?: 'small' | 'medium';
}

/** Chooses a country by its name; its flag helps to see that it is the right one. */
export function ParticipantCountrySelect({ state, size }: ParticipantCountrySelectProps) {
  const { t } = useTranslation();
  const typedChoice = useTypedChoice();
  const chosen = state.form.country;
  return (
    <Autocomplete
      autoHighlight
      {...typedChoice}
      size={size}
      options={COUNTRY_LIST}
      value={chosen}
      isOptionEqualToValue={(option, value) => option.code === value.code}
      getOptionLabel={({ label }) => label}
      onChange={(_, country) => state.change({ country })}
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
