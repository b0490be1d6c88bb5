import type { FilterOptionsState } from '@mui/material/useAutocomplete';
import { searchText } from '../../domain/formats/searchText';

type ChoiceFilter<Option> = (options: Option[], state: FilterOptionsState<Option>) => Option[];

/** Separates options with exactly the typed name from other options whose names contain the typed text. */
function findMatches<Option>(
  options: Option[],
  { inputValue, getOptionLabel }: FilterOptionsState<Option>,
): { named: Option[]; others: Option[] } {
  const typed = searchText(inputValue.trim());
  if (typed === '') return { named: [], others: options };
  const named: Option[] = [];
  const others: Option[] = [];
  for (const option of options) {
    const name = searchText(getOptionLabel(option));
    if (name === typed) named.push(option);
    else if (name.includes(typed)) others.push(option);
  }
  return { named, others };
}

/**
 * Returns the options whose names contain the typed text. Enter selects the first one, so an option with exactly this
 * name comes first: "5K" must not select "15K".
 */
export function matchingOptions<Option>(options: Option[], state: FilterOptionsState<Option>): Option[] {
  const { named, others } = findMatches(options, state);
  return [...named, ...others];
}

/**
 * Filters an `Autocomplete` with a single value. If the chosen option is in the list, the library highlights it, so that
 * Enter keeps it. It is therefore left out if another option has exactly the typed name.
 */
export const singleChoiceFilter =
  <Option>(isChosen: (option: Option) => boolean): ChoiceFilter<Option> =>
  (options, state) => {
    const { named, others } = findMatches(options, state);
    return [...named, ...others.filter((option) => named.length === 0 || !isChosen(option))];
  };

/**
 * Filters an `Autocomplete` with several values, in which clicking a chosen option removes it. While the operator types,
 * the chosen options are left out. Otherwise, typing "5K" and pressing Enter could remove the chosen race "15K".
 */
export const multipleChoiceFilter =
  <Option>(isChosen: (option: Option) => boolean): ChoiceFilter<Option> =>
  (options, state) =>
    matchingOptions(state.inputValue ? options.filter((option) => !isChosen(option)) : options, state);
