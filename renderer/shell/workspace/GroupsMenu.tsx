/*
 * Lists the two kinds of participant grouping with their current counts, and opens the matching
 * tab on a click. Both counts come from separate queries for the same event, and the menu waits
 * for them only when there is nothing useful to show yet.
 */
import { useQuery } from '@apollo/client/react';
import List from '@mui/material/List';
import ListItemButton from '@mui/material/ListItemButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import ListItemText from '@mui/material/ListItemText';
import Typography from '@mui/material/Typography';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { GetAgeGroupsListDocument, GetGroupsListDocument } from '../../data/generated/graphql';
import { areaIcons } from '../../tabs/areaIcons';
import { openAgeGroups, openGroups } from '../../tabs/openTabs';
import { MenuLoadingPlaceholder } from '../../ui/menus/MenuLoadingPlaceholder';

export function GroupsMenu({ event_token }: { event_token: string }) {
  // Reopening the menu can show the cached lists immediately while a request refreshes them.
  const options = { variables: { event_token }, fetchPolicy: 'cache-and-network' } as const;
  const groups = useQuery(GetGroupsListDocument, options);
  const ageGroups = useQuery(GetAgeGroupsListDocument, options);
  const groupCount = groups.data?.getGroupsList?.length ?? 0;
  const ageGroupCount = ageGroups.data?.getAgeGroupsList?.length ?? 0;

  const loading = groups.loading || ageGroups.loading;
  // The placeholder needs both a running request and a zero count. With 3 groups and 5 age groups
  // in the cache, the entries stay visible during the refresh. Once loading ends, a zero is shown
  // as it is.
  if (loading && (groupCount === 0 || ageGroupCount === 0)) return <MenuLoadingPlaceholder />;
  return (
    <List component="div" dense disablePadding>
      <GroupsEntry label="Groups" open={openGroups} count={groupCount} />
      <GroupsEntry label="Age groups" open={openAgeGroups} count={ageGroupCount} />
    </List>
  );
}

/**
 * `label` is also the translation key. The translator is passed on to `open`, which runs outside
 * React and cannot call the hook itself.
 */
function GroupsEntry({ label, open, count }: { label: string; open: (t: TFunction) => void; count: number }) {
  const { t } = useTranslation();
  return (
    <ListItemButton onClick={() => open(t)}>
      <ListItemIcon sx={{ minWidth: 36, color: 'text.secondary' }}>
        <areaIcons.groups fontSize="small" />
      </ListItemIcon>
      <ListItemText primary={t(label)} />
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        {count}
      </Typography>
    </ListItemButton>
  );
}
