import { Autocomplete, TextField } from '@mui/material';
import { useTranslation } from 'react-i18next';
import { useTypedChoice } from '../../shell/dialogs/useTypedChoice';
import type { CodeEntry } from './codeEntries';

interface CodeSelectProps {
  label: string;
  options: readonly CodeEntry[];
  value: CodeEntry | null;
  onChange: (entry: CodeEntry) => void;
  size?: 'small' | 'medium';
  /** False: only what the list holds can be chosen. */
  allowCustom?: boolean;
}

const noEntry: CodeEntry = { code: '', label: '' };
/** Thousands of clubs would take long to draw; typing finds the others. */
const MOST_SHOWN = 100;

/** Chooses a name from a list, or adds the one that was typed. */
export function CodeSelect(props: CodeSelectProps) {
  const { label, options, value, onChange, size = 'medium', allowCustom = true } = props;
  const { t } = useTranslation();
  const typedChoice = useTypedChoice();
  return (
    <Autocomplete
      fullWidth
      autoHighlight
      {...typedChoice}
      size={size}
      options={options}
      value={value?.code ? value : null}
      getOptionKey={({ code }) => code}
      isOptionEqualToValue={(option, chosen) => option.code === chosen.code}
      filterOptions={(entries, { inputValue }) => {
        const typed = inputValue.trim();
        const found = entries
          .filter((entry) => entry.label.toLowerCase().includes(typed.toLowerCase()))
          .sort((a, b) => Number(b.label === typed) - Number(a.label === typed))
          .slice(0, MOST_SHOWN);
        const isNew = allowCustom && typed !== '' && !entries.some((entry) => entry.label === typed);
        return isNew ? [...found, { code: typed, label: typed }] : found;
      }}
      renderOption={({ key, ...option }, entry) => (
        <li key={key} {...option}>
          {options.some(({ code }) => code === entry.code) ? entry.label : `${t('Add')} "${entry.label}"`}
        </li>
      )}
      onChange={(_, entry) => onChange(entry ?? noEntry)}
      renderInput={(field) => <TextField {...field} label={label} />}
    />
  );
}
