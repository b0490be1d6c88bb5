import { Autocomplete, Box, Tab, Tabs, TextField, Tooltip } from '@mui/material';
import { useTranslation } from 'react-i18next';
import type { PodiumGroup } from '../../domain/results/podiumPlaces';
import { SCOPE_TO_LABEL } from '../../domain/results/rankingScopes';
import { singleChoiceFilter } from '../../ui/dialogs/choiceFilters';
import { keyOf } from './podiumsModel';
import type { Podiums } from './usePodiums';

/** Large races have thousands of clubs and cities. A tab for each of them would freeze the page. */
const MAX_TABS = 60;
const MAX_OPTIONS = 100;

export function PodiumGroupTabs({ podiums }: { podiums: Podiums }) {
  const { t } = useTranslation();
  const { groups, groupKey, chooseGroup } = podiums;
  const scopeLabel = t(SCOPE_TO_LABEL[podiums.scope]);
  const nameOf = (group: PodiumGroup) => keyOf(group) || t('NONE');
  const isChosen = (group: PodiumGroup) => keyOf(group) === groupKey;
  const findGroups = singleChoiceFilter(isChosen);
  const dotOf = (group: PodiumGroup) =>
    podiums.isFilled(group) ? (
      <Tooltip title={t('Podium filled')}>
        <Box
          component="span"
          role="img"
          sx={{ width: 8, height: 8, ml: 0.75, borderRadius: '50%', bgcolor: 'success.main' }}
        />
      </Tooltip>
    ) : undefined;

  if (groups.length > MAX_TABS) {
    return (
      <Autocomplete
        size="small"
        disableClearable
        options={groups}
        // Enter keeps the chosen group only if it is in the list.
        filterOptions={(options, state) =>
          findGroups(options, state).filter((group, index) => index < MAX_OPTIONS || isChosen(group))
        }
        getOptionLabel={nameOf}
        getOptionValue={keyOf}
        value={groupKey}
        onChange={(_, key) => chooseGroup(key)}
        renderInput={(input) => <TextField {...input} label={scopeLabel} />}
        renderOption={({ key, ...option }, group) => (
          <li key={key} {...option}>
            {nameOf(group)}
            {dotOf(group)}
          </li>
        )}
        sx={{ width: 340, my: 1 }}
      />
    );
  }
  return (
    <Tabs
      aria-label={scopeLabel}
      variant="scrollable"
      value={groupKey}
      onChange={(_, key: string) => chooseGroup(key)}
      sx={{ minHeight: 34, '& .MuiTab-root': { minHeight: 34, minWidth: 56, py: 0, textTransform: 'none' } }}
    >
      {groups.map((group) => (
        <Tab
          key={keyOf(group)}
          value={keyOf(group)}
          label={nameOf(group)}
          icon={dotOf(group)}
          iconPosition="end"
        />
      ))}
    </Tabs>
  );
}
