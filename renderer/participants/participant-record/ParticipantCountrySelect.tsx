/*
 * Renders an autocomplete that edits the country of a participant form, with a flag beside each
 * option and beside the chosen country. The option list is rebuilt only when the page locale
 * changes, and the naming function that sorted it also labels the options and the field. A choice
 * goes straight to the form state through its change method, so no copy of the selection is kept
 * here.
 */
import { Autocomplete, Box, InputAdornment, TextField } from '@mui/material';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import { COUNTRY_FLAG_IMAGES } from '../../grids/columns/countryFlags';
import { singleChoiceFilter } from '../../ui/dialogs/choiceFilters';
import { useTypedChoice } from '../../ui/dialogs/useTypedChoice';
import { COUNTRY_LIST, type Country } from '../form/countries';
import type { EditedParticipantForm } from './ParticipantTextField';

interface ParticipantCountrySelectProps {
  state: EditedParticipantForm;
  size?: 'small' | 'medium';
}

/**
 * English locales use the list's own labels. Other locales ask Intl.DisplayNames, which throws a
 * RangeError for a malformed region code.
 */
function countriesIn(locale: string) {
  const names = new Intl.DisplayNames(locale, { type: 'region' });
  const nameOf = ({ code, label }: Country) => (locale.startsWith('en') ? label : (names.of(code) ?? label));
  // Sorting uses the displayed name, so a country with the code DE sorts under "Deutschland" in a
  // German locale. toSorted returns a copy and leaves the shared list in its order.
  const options = COUNTRY_LIST.toSorted((a, b) => nameOf(a).localeCompare(nameOf(b), locale));
  return { options, nameOf };
}

export function ParticipantCountrySelect({ state, size }: ParticipantCountrySelectProps) {
  const { t } = useTranslation();
  const typedChoice = useTypedChoice();
  // Options are matched to this value by code, so it need not be the same object as the list's
  // entry.
  const chosen = state.form.country;
  const locale = pageLocale();
  const { options, nameOf } = useMemo(() => countriesIn(locale), [locale]);
  return (
    <Autocomplete
      {...typedChoice}
      size={size}
      options={options}
      value={chosen}
      isOptionEqualToValue={(option, value) => option.code === value.code}
      getOptionLabel={nameOf}
      filterOptions={singleChoiceFilter(({ code }) => code === chosen?.code)}
      onChange={(_, country) => state.change({ country })}
      renderOption={({ key, ...option }, country) => (
        <Box key={key} component="li" {...option} sx={{ gap: 1 }}>
          <Flag code={country.code} />
          {`${nameOf(country)} (${country.code})`}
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

/**
 * The images are looked up by lower-case code.
 */
function Flag({ code }: { code: string }) {
  return <img loading="lazy" width={22} src={COUNTRY_FLAG_IMAGES[code.toLowerCase()]} alt={`${code} flag`} />;
}
