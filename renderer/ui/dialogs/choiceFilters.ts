import type { FilterOptionsState } from '@mui/material/useAutocomplete';
import { searchText } from '../../domain/formats/searchText';

type ChoiceFilter<Option> = (options: Option[], state: FilterOptionsState<Option>) => Option[];

const isNamed = <Option>(option: Option, { inputValue, getOptionLabel }: FilterOptionsState<Option>) =>
  searchText(getOptionLabel(option)) === searchText(inputValue.trim());

/**
 * Returns the options whose names contain the typed text. Enter selects the first one, so an option with exactly this
 * name comes first: "5K" must not select "15K".
 */
export function matchingOptions<Option>(options: Option[], state: FilterOptionsState<Option>): Option[] {
  const typed = searchText(state.inputValue.trim());
  if (typed === '') return options;
  const matches = options.filter((option) => searchText(state.getOptionLabel(option)).includes(typed));
  return [...new Set([...matches.filter((option) => isNamed(option, state)), ...matches])];
}

/**
 * Filters an `Autocomplete` with a single value. If the chosen option is in the list, the library highlights it, so that
 * Enter keeps it. It is therefore left out if another option has exactly the typed name.
 */
export const singleChoiceFilter =
  <Option>(isChosen: (option: Option) => boolean): ChoiceFilter<Option> =>
  (options, state) => {
    const matches = matchingOptions(options, state);
    const named = matches.filter((option) => isNamed(option, state));
    const isAnotherNamed = named.length > 0 && !named.some(isChosen);
    return isAnotherNamed ? matches.filter((option) => !isChosen(option)) : matches;
  };

/**
 * Filters an `Autocomplete` with several values, in which clicking a chosen option removes it. While the operator types,
 * the chosen options are left out. Otherwise, typing "5K" and pressing Enter could remove the chosen race "15K".
 */
export const multipleChoiceFilter =
  <Option>(isChosen: (option: Option) => boolean): ChoiceFilter<Option> =>
  (options, state) =>
    matchingOptions(state.inputValue ? options.filter((option) => !isChosen(option)) : options, state);
