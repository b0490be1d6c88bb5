import { FormControlLabel, Switch } from '@mui/material';
import { useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, GenderMapping, Race, RaceProgressRow } from '../../domain/generated/records';
import { DataGrid, type DataGridProps } from '../../grids/DataGrid';
import type { GridHandle, GridState } from '../../grids/gridHandle';
import { buildActiveTabsDataEntry } from '../../grids/panels/activeTabsData';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import { uiOperations, useUiState } from '../../shell/workspace/uiState';
import {
  buildClassicalControlRows,
  officialTimesOf,
  type ControlCheckpoint,
  type ControlRow,
} from './classicalControlRows';
import { QuickPassingEntry } from './QuickPassingEntry';
import { RaceControlToolbar } from './RaceControlToolbar';
import { RaceStartControl } from './RaceStartControl';
import { useClassicalControlColumns } from './useClassicalControlColumns';

type PagedGridProps = Pick<
  DataGridProps<ControlRow>,
  | 'rowCount'
  | 'pageSizeOptions'
  | 'paginationModel'
  | 'onPaginationModelChange'
  | 'filterModel'
  | 'onFilterModelChange'
>;

interface ClassicalRaceControlGridProps extends PagedGridProps {
  event_token: string;
  raceToken: string;
  /** The tab that keeps the grid's layout, selection and order. */
  tabId: string;
  /** One page of the race's progress. */
  results: readonly RaceProgressRow[];
  loading?: boolean;
  race: Race | null;
  eventCheckpoints?: readonly Checkpoint[];
  timekeeping?: string | null;
  genderMapping?: GenderMapping | null;
  /** Told at once, and after each change. */
  onShowLastArrivalsFirstChange: (isOn: boolean) => void;
  backgroundRefreshActive?: boolean;
  backgroundRefreshLabel?: string;
}

interface KeptValues {
  classicalRaceControlGridState?: GridState;
  classicalRaceControlSelectedRows?: string[];
  classicalRaceControlShowLastArrivalsFirst?: boolean;
}

const NOTHING_KEPT: KeptValues = {};
const DEFAULT_STATE: GridState = {
  columns: {
    columnVisibilityModel: { participant_token: false, official_time_millis: false, pace: false },
  },
};

/** The operator's live table of one classical race: who has started, where everybody is, and the bibs to come. */
export function ClassicalRaceControlGrid(props: ClassicalRaceControlGridProps) {
  const { event_token, raceToken, tabId, results, race, eventCheckpoints, onShowLastArrivalsFirstChange } =
    props;
  const { t } = useTranslation();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  const grid = useRef<GridHandle>(null);
  const kept = useUiState(
    ({ activeTabsData }) =>
      (activeTabsData.find((tab) => tab.tabId === tabId)?.values ?? NOTHING_KEPT) as KeptValues,
  );
  const [initialState] = useState(() => kept.classicalRaceControlGridState ?? DEFAULT_STATE);
  const keep = (values: KeptValues) => {
    for (const [key, value] of Object.entries(values))
      uiOperations.setActiveTabsData(buildActiveTabsDataEntry(key, value, tabId));
  };

  const showLastArrivalsFirst = kept.classicalRaceControlShowLastArrivalsFirst === true;
  useEffect(
    () => onShowLastArrivalsFirstChange(showLastArrivalsFirst),
    [showLastArrivalsFirst, onShowLastArrivalsFirstChange],
  );

  const { rows, checkpointDefinitions } = useMemo(
    () => buildClassicalControlRows({ results, race, eventCheckpoints, showLastArrivalsFirst, t }),
    [results, race, eventCheckpoints, showLastArrivalsFirst, t],
  );
  const course = JSON.stringify(checkpointDefinitions);
  const official = useMemo(() => officialTimesOf(rows), [rows]);
  const columns = useClassicalControlColumns({
    // The same columns stay while the course does, however often rows come in.
    checkpointDefinitions: useMemo(() => JSON.parse(course) as ControlCheckpoint[], [course]),
    officialTimeLabel: official.segmentName
      ? t('{{name}} official', { name: official.segmentName })
      : undefined,
    timekeeping: props.timekeeping,
    genderMapping: props.genderMapping,
  });

  return (
    <div ref={ref}>
      <DataGrid
        apiRef={grid}
        label={t('Race control')}
        columns={columns}
        rows={rows}
        getRowId={(row) => row.participant_token ?? ''}
        height={height}
        minWidth={960}
        loading={props.loading}
        noRowsLabel={t('No participants to show')}
        noResultsLabel={t('No participants to show')}
        paginationMode="server"
        rowCount={props.rowCount}
        pageSizeOptions={props.pageSizeOptions}
        paginationModel={props.paginationModel}
        onPaginationModelChange={props.onPaginationModelChange}
        filterModel={props.filterModel}
        onFilterModelChange={props.onFilterModelChange}
        initialState={initialState}
        onStateChange={({ pagination: _page, filter: _filter, ...layout }) =>
          keep({ classicalRaceControlGridState: layout })
        }
        selectedIds={kept.classicalRaceControlSelectedRows}
        onSelectionChange={(tokens) => keep({ classicalRaceControlSelectedRows: tokens })}
        toolbar={
          <RaceControlToolbar
            quickFilterDebounceMs={600}
            leftContent={
              <>
                <QuickPassingEntry size="small" event_token={event_token} raceToken={raceToken} />
                <RaceStartControl event_token={event_token} race={race} />
                <FormControlLabel
                  label={t('Last arrivals first')}
                  control={
                    <Switch
                      size="small"
                      checked={showLastArrivalsFirst}
                      onChange={(_, isOn) => keep({ classicalRaceControlShowLastArrivalsFirst: isOn })}
                    />
                  }
                />
              </>
            }
          />
        }
        footer={
          <GridRefreshFooter
            refreshActive={props.backgroundRefreshActive}
            refreshLabel={props.backgroundRefreshLabel ?? t('Refreshing race progress')}
          />
        }
      />
    </div>
  );
}
