import { FormControlLabel, Switch } from '@mui/material';
import { useEffect, useMemo, useRef, useState, type RefObject } from 'react';
import { useTranslation } from 'react-i18next';
import type { Checkpoint, GenderMapping, Race, RaceProgressRow } from '../../domain/generated/records';
import { DataGrid } from '../../grids/DataGrid';
import { type DataGridProps } from '../../grids/dataGridProps';
import type { GridHandle, GridState } from '../../grids/gridHandle';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import { useParticipantActions } from '../../participants/actions/useParticipantActions';
import { openParticipant } from '../../participants/openParticipant';
import { QuickPassingEntry } from '../../passings/quick-entry/QuickPassingEntry';
import { buildClassicalControlRows, officialTimesOf, type ControlRow } from './classicalControlRows';
import { RaceControlToolbar } from './RaceControlToolbar';
import { RaceStartControl } from './RaceStartControl';
import { useClassicalControlColumns } from './useClassicalControlColumns';
import { useKeptControlState } from './useKeptControlState';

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
  /** Called after an action on participants. */
  refetchRaceResults?: () => unknown;
  /** Told at once, and after each change. */
  onShowLastArrivalsFirstChange: (isOn: boolean) => void;
  backgroundRefreshActive?: boolean;
  backgroundRefreshLabel?: string;
}

const DEFAULT_STATE: GridState = {
  columns: {
    columnVisibilityModel: { participant_token: false, official_time_millis: false, pace: false },
  },
};

/** The operator's live table of one classical race: who has started, where everybody is, and the bibs to come. */
export function ClassicalRaceControlGrid(props: ClassicalRaceControlGridProps) {
  const { event_token, raceToken, results, race, eventCheckpoints, onShowLastArrivalsFirstChange } = props;
  const { t } = useTranslation();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  const [kept, keep] = useKeptControlState(props.tabId);
  const [initialState] = useState(() => kept.classicalRaceControlGridState ?? DEFAULT_STATE);

  const showLastArrivalsFirst = kept.classicalRaceControlShowLastArrivalsFirst === true;
  useEffect(
    () => onShowLastArrivalsFirstChange(showLastArrivalsFirst),
    [showLastArrivalsFirst, onShowLastArrivalsFirstChange],
  );

  const { rows, checkpointDefinitions } = useMemo(
    () => buildClassicalControlRows({ results, race, eventCheckpoints, showLastArrivalsFirst, t }),
    [results, race, eventCheckpoints, showLastArrivalsFirst, t],
  );
  const bibField = useRef<HTMLInputElement>(null);
  useStrayBibs(bibField);
  const official = useMemo(() => officialTimesOf(rows), [rows]);
  const grid = useOfficialColumns(official);
  const columns = useClassicalControlColumns({
    checkpointDefinitions,
    officialSegment: official.segmentName,
    timekeeping: props.timekeeping,
    genderMapping: props.genderMapping,
  });

  const { participantMenu, participantActionDialogs } = useParticipantActions({
    eventToken: event_token,
    raceToken,
    race,
    refetchRaceResults: props.refetchRaceResults,
  });
  /** Participants chosen on other pages are known by their tokens only. */
  const participantsOf = (tokens: readonly string[]) =>
    tokens.map(
      (token) => rows.find((row) => row.participant_token === token) ?? { participant_token: token },
    );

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
          keep('classicalRaceControlGridState', layout)
        }
        selectedIds={kept.classicalRaceControlSelectedRows}
        onSelectionChange={(tokens) => keep('classicalRaceControlSelectedRows', tokens)}
        rowMenu={({ selection }) => participantMenu(participantsOf(selection)).participantMenuOptions}
        onRowOpen={openParticipant}
        toolbar={
          <RaceControlToolbar
            enableExport={false}
            quickFilterDebounceMs={600}
            leftContent={
              <>
                <QuickPassingEntry
                  size="small"
                  event_token={event_token}
                  raceToken={raceToken}
                  fieldRef={bibField}
                />
                <RaceStartControl event_token={event_token} race={race} />
                <FormControlLabel
                  sx={{ ml: 0 }}
                  slotProps={{ typography: { variant: 'body2' } }}
                  label={t('Last arrivals first')}
                  control={
                    <Switch
                      size="small"
                      checked={showLastArrivalsFirst}
                      onChange={(_, isOn) => keep('classicalRaceControlShowLastArrivalsFirst', isOn)}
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
      {participantActionDialogs}
    </div>
  );
}

/** Official times and paces come into sight when the race has them; the times can then be hidden by hand. */
function useOfficialColumns({ hasOfficialTimes, hasPace }: ReturnType<typeof officialTimesOf>) {
  const grid = useRef<GridHandle>(null);
  useEffect(
    () => grid.current?.setColumnVisible('official_time_millis', hasOfficialTimes),
    [hasOfficialTimes],
  );
  useEffect(
    () => grid.current?.setColumnVisible('pace', hasOfficialTimes && hasPace),
    [hasOfficialTimes, hasPace],
  );
  return grid;
}

/** Where letters and digits have a meaning of their own. */
const TYPED_INTO =
  'input:not([type=checkbox]), textarea, [role=combobox], [role=menu], [role=listbox], [role=dialog]';

/** A bib is not lost when it is typed after a press of a button or on a row, outside any field. */
function useStrayBibs(field: RefObject<HTMLInputElement | null>): void {
  useEffect(() => {
    const take = ({ target, key, ctrlKey, metaKey, altKey }: KeyboardEvent) => {
      if (!/^[\p{L}\p{N}]$/u.test(key) || ctrlKey || metaKey || altKey) return;
      if (!(target as Element).closest(TYPED_INTO)) field.current?.focus();
    };
    window.addEventListener('keydown', take);
    return () => window.removeEventListener('keydown', take);
  }, [field]);
}
