/*
 * Shows the calculated results of a race in a grid and supplies what its report needs. The columns
 * are built for the race type, reduced by the chip rule and then by what the current page
 * contains. The reduced list goes to the grid, while columns left out for being empty are passed
 * on separately for the report. Memoized steps keep the column list the same object as long as its
 * content does not change.
 */
import { useMemo } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Race } from '../../domain/generated/records';
import { isChipColumnHidden } from '../../domain/rules/chipColumn';
import type { DemographicsFilter } from '../../domain/rules/participantStatistics';
import type { RaceScope } from '../../domain/contracts/readModels';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import type { AnyColumn, ColumnFactoryOptions, GridColumn } from '../../grids/columns/columnModel';
import { identityColumns } from '../../grids/columns/columnSets';
import * as laps from '../../grids/columns/lapsRaceColumns';
import * as participant from '../../grids/columns/participantColumns';
import * as result from '../../grids/columns/resultColumns';
import { resultsExportFormatters } from '../../grids/export/resultsExportFormatters';
import { statisticsFilterSummaryLines } from '../../grids/statistics/statisticsFilters';
import { StandingsGrid, type StandingsPage } from '../shared/StandingsGrid';
import { useColumnOptions } from '../shared/useColumnOptions';
import { columnHasValues, type ResultRow } from './raceResultsModel';

/**
 * Everything except `filter` is forwarded to the shared grid unchanged; the filter only serves the
 * summary in the report.
 */
interface RaceResultsGridProps {
  scope: RaceScope;
  race: Race;
  tabId: string;
  page: StandingsPage<ResultRow>;
  filter: DemographicsFilter | null;
}

const PAGE_SIZES = [100, 250, 500, 1000];
/**
 * These columns are still handed to the grid, which receives this list to know which fields are
 * hidden. This differs from columns left out for lack of values, which the grid does not get at
 * all.
 */
const HIDDEN_FIELDS = ['chip', 'group_id', 'city', 'country', 'club', 'team', 'participant_status'];
/**
 * Laps races already need extra columns for laps, gap, interval and best lap, so gender and age
 * group are hidden as well.
 */
const HIDDEN_IN_LAPS_RACES = [...HIDDEN_FIELDS, 'gender', 'age_group'];

/** Columns that are empty on the current page are hidden. */
export function RaceResultsGrid({ filter, ...grid }: RaceResultsGridProps) {
  const { race, page } = grid;
  const options = useColumnOptions();
  const { t, timekeeping } = options;
  const isTimeTrial = isTimeTrialRace(race);
  const hidesChips = isChipColumnHidden(useAppConfiguration().eventConfig);
  // The chip column is removed here, before anything else is derived, so it appears neither in the
  // grid nor among the other columns of the report.
  const allColumns = useMemo(
    () => resultColumns(options, isTimeTrial).filter(({ field }) => !hidesChips || field !== 'chip'),
    [options, isTimeTrial, hidesChips],
  );
  // One digit per column: 1 if the column is shown. An array would be new after each refetch and rebuild the columns.
  const filled = useMemo(() => {
    // A filtered column stays even if the page has no values for it. Otherwise a filter that
    // matches nothing would remove the very column it was set on.
    const isFilteredBy = ({ field }: GridColumn<ResultRow>) =>
      page.list.filterModel.items.some((item) => item.field === field);
    return allColumns
      .map((column) => Number(isFilteredBy(column) || columnHasValues(column, page.rows)))
      .join('');
  }, [allColumns, page.rows, page.list.filterModel]);
  // With three columns and `101`, the first and third stay. Since strings are compared by value,
  // an unchanged pattern after a refetch keeps the same array. The positions line up because both
  // steps walk through `allColumns`.
  const columns = useMemo(() => allColumns.filter((_, index) => filled[index] === '1'), [allColumns, filled]);
  // The list is used twice: for the grid itself, and to keep hidden fields out of `otherColumns`,
  // which should name just the columns missing for lack of values.
  const hiddenFields = isTimeTrial ? HIDDEN_IN_LAPS_RACES : HIDDEN_FIELDS;

  return (
    <StandingsGrid
      {...grid}
      columns={columns}
      hiddenFields={hiddenFields}
      pageSizes={PAGE_SIZES}
      isSelectable={false}
      texts={{
        label: t('Results'),
        empty: t('No finishers to show'),
        failed: t('Could not refresh results'),
        refreshing: t('Refreshing results'),
      }}
      report={{
        title: [race.name, t('Results')].filter(Boolean).join(' - '),
        fieldFormatters: resultsExportFormatters({ t, timekeeping, isTimeTrial }),
        otherColumns: allColumns.filter(
          (column) => !columns.includes(column) && !hiddenFields.includes(column.field),
        ) as AnyColumn[],
        filterSummary: statisticsFilterSummaryLines({ demographicsFilter: filter, t }),
      }}
    />
  );
}

/**
 * The order of the returned array is the order of the columns. Race types differ in their figures
 * and in the group rank, which time trials do not have.
 */
function resultColumns(options: ColumnFactoryOptions, isTimeTrial: boolean): GridColumn<ResultRow>[] {
  // Calls each factory with the same options, so the lists below can name factories without
  // repeating the argument.
  const make = (...factories: ((options: ColumnFactoryOptions) => GridColumn<ResultRow>)[]) =>
    factories.map((factory) => factory(options));
  // Time trials are described by laps and gaps. Other races can rank a group by its own segment,
  // so they show that segment's time and name next to the race time.
  const figures = isTimeTrial
    ? make(
        laps.lapsProgressColumn,
        result.raceTimeColumn,
        laps.gapColumn,
        laps.intervalColumn,
        laps.ttAveragePaceColumn,
        laps.fastestLapColumn,
      )
    : make(
        result.raceTimeColumn,
        result.groupOrderTimeColumn,
        result.groupRaceOrderSegmentNameColumn,
        result.paceColumn,
      );
  // Ranks come first, then identity, origin and figures. Custom fields are spread at the end
  // because their number depends on the options.
  return [
    ...make(result.globalRankColumn, result.genderRankColumn, result.ageGroupRankColumn),
    ...(isTimeTrial ? [] : make(result.groupRankColumn)),
    ...identityColumns(options),
    ...make(
      participant.countryColumn,
      participant.cityColumn,
      participant.clubColumn,
      participant.teamColumn,
    ),
    ...figures,
    participant.participantStatusColumn(options),
    ...participant.customFieldColumns(options),
  ];
}
