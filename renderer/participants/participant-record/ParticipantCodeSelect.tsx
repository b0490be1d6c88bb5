import { Autocomplete, TextField } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { singleChoiceFilter } from '../../ui/dialogs/choiceFilters';
import { useTypedChoice } from '../../ui/dialogs/useTypedChoice';
import { entriesForText, type CodeEntry } from '../form/codeEntries';
import type { EditedParticipantForm } from './ParticipantTextField';

interface ParticipantCodeSelectProps {
  state: EditedParticipantForm;
  name: 'race' | 'age_group' | 'team' | 'club';
  label: string;
  options: readonly CodeEntry[];
  size?: 'small' | 'medium';
}

const noEntry: CodeEntry = { code: '', label: '' };

/** The operator can also type a new name, except for a race. */
export function ParticipantCodeSelect(props: ParticipantCodeSelectProps) {
  const { state, name, label, options, size } = props;
  const { t } = useTranslation();
  const typedChoice = useTypedChoice();
  const value = state.form[name];
  return (
    <Autocomplete
      fullWidth
      {...typedChoice}
      size={size}
      options={options}
      value={value?.code ? value : null}
      getOptionKey={({ code }) => code}
      isOptionEqualToValue={(option, chosen) => option.code === chosen.code}
      filterOptions={singleChoiceFilter(
        ({ code }) => code === value?.code,
        (entries, { inputValue }) => entriesForText(entries, inputValue, name !== 'race'),
      )}
      renderOption={({ key, ...option }, entry) => (
        <li key={key} {...option}>
          {options.some(({ code }) => code === entry.code) ? entry.label : `${t('Add')} "${entry.label}"`}
        </li>
      )}
      onChange={(_, entry) => state.change({ [name]: entry ?? noEntry })}
      renderInput={(field) => <TextField {...field} label={t(label)} />}
    />
  );
}
