/*
 * Composes the age groups tab of an event: a title card with statistics, the coverage chart, the
 * reference dates and an editable grid with its toolbar and apply buttons. One useAgeGroups result
 * supplies the chart, the grid and both grid bars, so they work on the same rows and the same
 * editing state. Applying the groups to participants waits until pending edits are settled.
 */
import { useQuery } from '@apollo/client/react';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useTheme } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { GetRacesListDocument } from '../../data/generated/graphql';
import { independentAgeGroup, type ReferenceDates } from '../../domain/rules/ageGroupRules';
import { PanelTitleCard } from '../../grids/panels/PanelTitleCard';
import { settings } from '../../settings';
import { areaIcons } from '../../tabs/areaIcons';
import { openEventSettings } from '../../tabs/openTabs';
import { BusyButton } from '../../ui/BusyButton';
import { showInfoToast } from '../../ui/toasts/toasts';
import { EditableGrid } from '../editable-grid/EditableGrid';
import { gridReadState } from '../editable-grid/gridReadState';
import { AgeCoverageChart } from './AgeCoverageChart';
import { ageGroupColumns } from './ageGroupColumns';
import { formatDay } from './ageGroupsModel';
import { AgeGroupsToolbar } from './AgeGroupsToolbar';
import { useAgeGroupLists } from './useAgeGroupLists';
import { useAgeGroups, type AgeGroups } from './useAgeGroups';
import { useApplyAgeGroups } from './useApplyAgeGroups';

interface AgeGroupsTabProps {
  event_token: string;
  company_api_token: string;
  tabId: string;
}

export function AgeGroupsTab({ event_token, company_api_token, tabId }: AgeGroupsTabProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  // Shares its result with the title card, the chart and the columns. Until the query has data,
  // they all see an empty list of races.
  const raceList = useQuery(GetRacesListDocument, { variables: { event_token, include_all: false } }).data
    ?.getRacesList;
  // Memoized because the fallback would otherwise be a new array in each render, which would also
  // rebuild the columns. Null items are dropped here, so the users of races need no check.
  const races = useMemo(() => raceList?.filter((race) => race !== null) ?? [], [raceList]);
  const ageGroups = useAgeGroups(event_token, tabId);
  // Lists belong to the company, not to the event, hence the other token.
  const lists = useAgeGroupLists(company_api_token);
  // The count in the title card and the note on existing rules read stored, while the chart and
  // the grid read rows.
  const { stored, rows, dates, typeAge } = ageGroups;
  // Keeps the column definitions stable between renders. They are rebuilt when the language,
  // theme, races or typeAge changes.
  const columns = useMemo(() => ageGroupColumns({ t, theme, races, typeAge }), [t, theme, races, typeAge]);

  // The note above the grid appears as soon as one stored group fails independentAgeGroup. The
  // grid receives commit and remove directly, so its edits and deletions go through the same
  // editing object that the apply button waits for.
  return (
    <Stack spacing={1.5}>
      <Box
        sx={{
          display: 'flex',
          alignItems: 'flex-start',
          justifyContent: 'space-between',
          gap: 2,
          minHeight: 190,
        }}
      >
        <PanelTitleCard
          icon={<areaIcons.groups />}
          eyebrow={t('Age groups')}
          title={t('Age groups')}
          subtitle={t('Define age-based classifications and assignment templates')}
          helpContent={t(
            'Define age groups to automatically categorize participants based on age, gender, and race they are participating in',
          )}
          helpLink={`${settings.helpUrl}/age-groups`}
          helpLinkText={t('Learn more')}
          stats={[
            { label: t('ageGroups.defined'), value: stored.length, tone: 'primary' },
            { label: t('Races'), value: races.length, tone: 'info' },
            { label: t('Templates'), value: lists.companyLists.length, tone: 'secondary' },
          ]}
        />
        <AgeCoverageChart ageGroups={rows} races={races} dates={dates} />
      </Box>
      <AgeReferenceDatesLine {...dates} />
      {!stored.every(independentAgeGroup) && (
        <Typography variant="caption" sx={{ color: 'text.secondary' }}>
          {t('Existing category rules remain active. Edit an age reference to use independent limits.')}
        </Typography>
      )}
      <EditableGrid
        {...gridReadState(ageGroups.read)}
        tabId={tabId}
        label={t('Age groups')}
        columns={columns}
        rows={rows}
        noRowsLabel={t('No age groups to show')}
        noResultsLabel={t('No matching age groups')}
        onRowEdit={ageGroups.editing.commit}
        deleteLabel={(count) =>
          count > 1 ? t('Delete {{count}} age groups', { count }) : t('Delete age group')
        }
        onDelete={ageGroups.editing.remove}
        toolbar={<AgeGroupsToolbar ageGroups={ageGroups} lists={lists} />}
        footer={<ApplyButtons event_token={event_token} editing={ageGroups.editing} />}
      />
    </Stack>
  );
}

function AgeReferenceDatesLine({ season_date, start_date }: ReferenceDates) {
  const { t } = useTranslation();
  // Without a season date, the start date is shown in its place with a note saying so. The labels
  // double as React keys and have to differ.
  const days = [
    [t('Event date'), formatDay(start_date)],
    [
      t('Season date'),
      season_date ? formatDay(season_date) : `${formatDay(start_date)} · ${t('Uses start date')}`,
    ],
  ];
  return (
    <Stack direction="row" spacing={3} sx={{ alignItems: 'center' }}>
      {days.map(([label, day]) => (
        <div key={label}>
          <Typography variant="caption" sx={{ color: 'text.secondary' }}>
            {label}
          </Typography>
          <Typography variant="body2">{day}</Typography>
        </div>
      ))}
      <Button
        size="small"
        variant="text"
        startIcon={<areaIcons.settings />}
        onClick={() => openEventSettings(t)}
      >
        {t('Settings')}
      </Button>
    </Stack>
  );
}

/**
 * Sits in the grid footer and shares the tab's editing object, which lets it wait for edits made
 * in the grid. The last report stays reachable even when there are no rows, whereas applying needs
 * at least one.
 */
function ApplyButtons({ event_token, editing }: { event_token: string; editing: AgeGroups['editing'] }) {
  const { t } = useTranslation();
  const { apply, isApplying, hasReport, openAgeGroupReport } = useApplyAgeGroups(event_token);
  // Covers the time between the click and the start of the request. Together with isApplying it
  // keeps the button busy through both phases.
  const [isWaiting, setIsWaiting] = useState(false);

  /** The click on the button also ends the edit of the current cell, which must be stored first. */
  async function applyAll(): Promise<void> {
    // Checked before any waiting: a row without a key ends the attempt with a hint, and nothing is
    // applied.
    if (editing.hasRowWithoutKey) return showInfoToast('Age groups without code cannot be applied');
    setIsWaiting(true);
    // Resolves to whether the edits were stored. On false the function ends without applying, so
    // participants are not assigned from groups that differ from those on screen.
    const isSaved = await editing.settled();
    setIsWaiting(false);
    if (isSaved) await apply();
  }

  return (
    <Stack direction="row" spacing={1} sx={{ p: 1, justifyContent: 'flex-end' }}>
      {hasReport && (
        <Button variant="outlined" onClick={openAgeGroupReport}>
          {t('Last assignment report')}
        </Button>
      )}
      <BusyButton
        variant="contained"
        isBusy={isApplying || isWaiting}
        busyLabel={t('Applying...')}
        disabled={editing.rows.length === 0}
        onClick={() => void applyAll()}
      >
        {t('Apply to participants')}
      </BusyButton>
    </Stack>
  );
}
