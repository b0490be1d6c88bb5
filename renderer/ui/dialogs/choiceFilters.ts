import type { FilterOptionsState } from '@mui/material/useAutocomplete';
import { searchText } from '../../domain/formats/searchText';

type ChoiceFilter<Option> = (options: Option[], state: FilterOptionsState<Option>) => Option[];

/**
 * Returns the options whose names contain the typed text. Enter selects the first one, so an option with exactly this
 * name comes first: "5K" must not select "15K".
 */
export function matchingOptions<Option>(
  options: Option[],
  { inputValue, getOptionLabel }: FilterOptionsState<Option>,
): Option[] {
  const typed = searchText(inputValue.trim());
  if (typed === '') return options;
  const matches = options.filter((option) => searchText(getOptionLabel(option)).includes(typed));
  const exact = matches.filter((option) => searchText(getOptionLabel(option)) === typed);
  return [...new Set([...exact, ...matches])];
}

/**
 * Filters an `Autocomplete` with a single value. The library highlights the chosen option if it is in the list, so Enter
 * would select it again. While the operator types, it is therefore left out, unless it is the first match.
 */
export const singleChoiceFilter =
  <Option>(
    isChosen: (option: Option) => boolean,
    findMatches: ChoiceFilter<Option> = matchingOptions,
  ): ChoiceFilter<Option> =>
  (options, state) =>
    findMatches(options, state).filter(
      (option, index) => !state.inputValue || index === 0 || !isChosen(option),
    );

/**
 * Filters an `Autocomplete` with several values, in which clicking a chosen option removes it. While the operator types,
 * the chosen options are left out. Otherwise, typing "5K" and pressing Enter could remove the chosen race "15K".
 */
export const multipleChoiceFilter =
  <Option>(isChosen: (option: Option) => boolean): ChoiceFilter<Option> =>
  (options, state) =>
    matchingOptions(state.inputValue ? options.filter((option) => !isChosen(option)) : options, state);
