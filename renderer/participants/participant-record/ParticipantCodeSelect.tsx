import { Autocomplete, TextField } from '@mui/material';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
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
  const chosen = state.form[name] ?? noEntry;
  // With a new object, the library would delete what the operator is typing.
  const value = useMemo(
    () => (chosen.code ? { code: chosen.code, label: chosen.label } : null),
    [chosen.code, chosen.label],
  );
  const isNew = ({ code }: CodeEntry) =>
    code !== chosen.code && options.every((option) => option.code !== code);
  return (
    <Autocomplete
      fullWidth
      {...typedChoice}
      size={size}
      options={options}
      value={value}
      getOptionKey={({ code }) => code}
      isOptionEqualToValue={(option, { code }) => option.code === code}
      filterOptions={(entries, { inputValue }) =>
        entriesForText(entries, inputValue, { allowsNew: name !== 'race', chosen: value })
      }
      renderOption={({ key, ...option }, entry) => (
        <li key={key} {...option}>
          {isNew(entry) ? `${t('Add')} "${entry.label}"` : entry.label}
        </li>
      )}
      onChange={(_, entry) => state.change({ [name]: entry ?? noEntry })}
      renderInput={(field) => <TextField {...field} label={t(label)} />}
    />
  );
}
