import { createFilterOptions, type FilterOptionsState } from '@mui/material/useAutocomplete';

/**
 * Filters an `Autocomplete` in which clicking a chosen option removes it. While the operator types, the chosen options
 * are left out. Otherwise, typing "5K" and pressing Enter could remove the chosen race "15K".
 */
export function unchosenMatches<Option>(isChosen: (option: Option) => boolean) {
  const findMatches = createFilterOptions<Option>();
  return (options: Option[], state: FilterOptionsState<Option>) =>
    findMatches(state.inputValue ? options.filter((option) => !isChosen(option)) : options, state);
}
