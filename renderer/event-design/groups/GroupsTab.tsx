/*
 * Shows the groups of an event as a title card with statistics, a donut chart of participants and
 * an editable grid. `useGroups` supplies two views of the same data: the card and the chart use
 * `stored`, while the grid shows `editing.rows`, which include pending changes. A new row is
 * therefore not counted in the card until the stored list contains it. Edits made in the grid and
 * clicks on the ranking checkbox both end in `editing.commit`.
 */
import AddIcon from '@mui/icons-material/Add';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useTheme } from '@mui/material/styles';
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Group } from '../../domain/generated/records';
import { useEventParticipantSummary } from '../../domain/stores/useEventData';
import { GridToolbar } from '../../grids/frame/GridToolbar';
import { PanelTitleCard } from '../../grids/panels/PanelTitleCard';
import { DonutChartCard } from '../../grids/statistics/DonutChartCard';
import { useLatest } from '../../grids/state/useLatest';
import { settings } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';
import { EditableGrid } from '../editable-grid/EditableGrid';
import { gridReadState } from '../editable-grid/gridReadState';
import { groupColumns } from './groupColumns';
import { BLANK_GROUP, buildGroupAssignationItems } from './groupsModel';
import { useGroups } from './useGroups';

/** Groups are, for example, waves, teams and classes. */
export function GroupsTab({ event_token, tabId }: { event_token: string; tabId: string }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { stored, editing, read } = useGroups(event_token, tabId);
  // The checkbox cells read `current` at the moment of the click. They reach the newest `commit`,
  // although the memoized columns are not rebuilt when `commit` changes.
  const latestCommit = useLatest(editing.commit);
  const columns = useMemo(
    () => groupColumns(t, theme, (row, change) => latestCommit.current(row, change)),
    [t, theme, latestCommit],
  );
  // A missing difference counts as 0 and falls into neither count below. For example, 30, -10 and
  // null give three defined groups, one that adds time and one that subtracts it.
  const differences = stored.map((group) => group.time_difference ?? 0);

  // The result of `gridReadState` is spread first, so the props written after it win if a name
  // occurs twice. "Add blank" only adds a row to `editing`, and nothing is sent until that row has
  // a unique label.
  return (
    <Stack spacing={2}>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between', gap: 2 }}>
        <PanelTitleCard
          icon={<areaIcons.groups />}
          eyebrow={t('Groups')}
          title={t('Groups')}
          subtitle={t('Manage time-adjustment groups and participant grouping rules')}
          helpContent={t(
            'Groups allow you to divide participants as you require. You can assign time differences to each group which will then be subtracted or added in the final classification',
          )}
          helpLink={`${settings.helpUrl}/groups`}
          helpLinkText={t('Learn more')}
          stats={[
            { label: t('Defined'), value: stored.length, tone: 'primary' },
            {
              label: t('Adds time'),
              value: differences.filter((seconds) => seconds > 0).length,
              tone: 'warning',
            },
            {
              label: t('Subtracts time'),
              value: differences.filter((seconds) => seconds < 0).length,
              tone: 'info',
            },
          ]}
        />
        <GroupAssignationCard event_token={event_token} groups={stored} />
      </Box>
      <EditableGrid
        {...gridReadState(read)}
        tabId={tabId}
        label={t('Groups')}
        columns={columns}
        rows={editing.rows}
        noRowsLabel={t('No groups to show')}
        onRowEdit={editing.commit}
        deleteLabel={(count) => (count > 1 ? t('Delete {{count}} groups', { count }) : t('Delete group'))}
        onDelete={editing.remove}
        toolbar={
          <GridToolbar>
            <Button
              variant="text"
              size="small"
              startIcon={<AddIcon />}
              onClick={() => editing.addBlank(BLANK_GROUP)}
            >
              {t('Add blank')}
            </Button>
          </GridToolbar>
        }
      />
    </Stack>
  );
}

/**
 * Shows how the participants are spread over the groups. The names come from the group list and
 * the numbers from the participant summary, which are two separate reads, so one may arrive before
 * the other.
 */
function GroupAssignationCard({ event_token, groups }: { event_token: string; groups: readonly Group[] }) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { summary } = useEventParticipantSummary(event_token);
  // A summary that has not loaded yet also gives 0, which hides the card.
  const total = summary?.total_participants?.[0]?.count ?? 0;
  const items = useMemo(
    () =>
      buildGroupAssignationItems({
        groups,
        summary: summary?.groups_summary ?? [],
        total,
        notAssignedLabel: t('Not assigned'),
        theme,
      }),
    [groups, summary, total, t, theme],
  );
  // This return has to stay below the hooks, because React needs the same hooks in the same order
  // on each render.
  if (total === 0) return null;
  return (
    <Box sx={{ width: { xs: 292, md: 312 }, flexShrink: 0 }}>
      <DonutChartCard data={items} centerValue={total} totalLabel={t('donut.participants')} height={182} />
    </Box>
  );
}
