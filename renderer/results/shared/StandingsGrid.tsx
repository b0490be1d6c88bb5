import { Box } from '@mui/material';
import { useState, type ComponentProps } from 'react';
import { useTranslation } from 'react-i18next';
import type { Race } from '../../domain/generated/records';
import type { RaceScope } from '../../domain/contracts/readModels';
import type { GridColumn } from '../../grids/columns/columnModel';
import type { ParticipantFields } from '../../grids/columns/columnRows';
import { DataGrid } from '../../grids/DataGrid';
import { GridExportMenu } from '../../grids/export/GridExportMenu';
import type { ReadPart } from '../../grids/export/readAllRows';
import type { GridState } from '../../grids/state/gridHandle';
import { GridQuickFilter } from '../../grids/frame/GridQuickFilter';
import { GridToolbar } from '../../grids/frame/GridToolbar';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import type { usePagedSearch } from '../../grids/state/usePagedSearch';
import { useParticipantActions } from '../../participants/actions/useParticipantActions';
import { openParticipant } from '../../participants/openParticipant';
import { stripServerGridState } from '../../participants/participants-grid/participantsGridModel';
import { useTabValues } from '../../tabs/useTabValues';
import { ReadFailure } from './ViewStates';

/** The backend does the searching and paging. */
export interface StandingsPage<Row> {
  rows: readonly Row[];
  total: number;
  /** Also true while visible rows are being refetched. */
  isLoading: boolean;
  hasFailed: boolean;
  list: ReturnType<typeof usePagedSearch>;
  readPart: ReadPart<Row>;
  /** Never rejects. */
  refetch: () => Promise<unknown>;
}

interface StandingsGridProps<Row> {
  scope: RaceScope;
  race: Race | undefined;
  tabId: string;
  page: StandingsPage<Row>;
  columns: readonly GridColumn<Row>[];
  hiddenFields?: readonly string[];
  pageSizes?: readonly number[];
  isSelectable?: boolean;
  texts: { label: string; empty: string; failed: string; refreshing: string };
  report: Omit<ComponentProps<typeof GridExportMenu>, 'fileName'>;
}

const SEGMENT_VIEW_PAGE_SIZES = [50, 100, 250, 500];
const HIDDEN_FIELDS = ['gender', 'age_group', 'chip', 'group_id'];
const NO_SELECTION: string[] = [];

type StandingRow = ParticipantFields & { id?: string };
const idOf = (row: StandingRow) => row.id ?? row.participant_token ?? '';

export function StandingsGrid<Row extends StandingRow>(props: StandingsGridProps<Row>) {
  const { scope, race, tabId, page, columns, texts, report } = props;
  const { hiddenFields = HIDDEN_FIELDS, pageSizes = SEGMENT_VIEW_PAGE_SIZES, isSelectable = true } = props;
  const { rows, list, hasFailed } = page;
  const { t } = useTranslation();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  const [tabValues, setTabValues] = useTabValues<{ gridState: GridState; selectedRows: string[] }>(tabId);
  const [initialState] = useState(() => withHiddenFields(tabValues.gridState ?? {}, hiddenFields));
  const { participantMenu, participantActionDialogs, isParticipantActionInProgress } = useParticipantActions({
    eventToken: scope.event_token,
    raceToken: scope.race_token,
    race,
    refetchRaceResults: page.refetch,
  });

  function menuOf(selection: readonly string[]) {
    const chosen = rows.filter((row) => row.participant_token && selection.includes(idOf(row)));
    return chosen.length > 0 ? participantMenu(chosen).participantMenuOptions : [];
  }

  const isEmpty = rows.length === 0;
  return (
    <>
      {hasFailed && !isEmpty && (
        <ReadFailure severity="warning" text={t('Could not refresh results')} onRetry={page.refetch} />
      )}
      <div ref={ref}>
        <DataGrid
          label={texts.label}
          columns={columns}
          rows={rows}
          getRowId={idOf}
          height={height}
          minWidth={960}
          paginationMode="server"
          pageSizeOptions={pageSizes}
          rowCount={page.total}
          readPart={page.readPart}
          paginationModel={list.paging}
          onPaginationModelChange={list.onPagingChange}
          filterModel={list.filterModel}
          onFilterModelChange={list.onFilterChange}
          loading={page.isLoading && isEmpty}
          error={hasFailed && isEmpty ? texts.failed : null}
          onRetry={() => void page.refetch()}
          noRowsLabel={list.isNarrowed ? t('No participants match the search') : texts.empty}
          toolbar={
            <GridToolbar>
              <GridExportMenu {...report} />
              <Box sx={{ flex: 1 }} />
              <GridQuickFilter debounceMs={600} />
            </GridToolbar>
          }
          footer={
            <GridRefreshFooter
              refreshActive={!isEmpty && (page.isLoading || isParticipantActionInProgress)}
              refreshLabel={texts.refreshing}
            />
          }
          selectedIds={isSelectable ? (tabValues.selectedRows ?? NO_SELECTION) : undefined}
          onSelectionChange={isSelectable ? (selectedRows) => setTabValues({ selectedRows }) : undefined}
          rowMenu={({ selection }) => menuOf(selection)}
          onRowOpen={openParticipant}
          initialState={initialState}
          onStateChange={(state) => setTabValues({ gridState: stripServerGridState(state, {}) })}
        />
        {participantActionDialogs}
      </div>
    </>
  );
}

/** The saved layout overrides the hidden fields. */
function withHiddenFields(state: GridState, hiddenFields: readonly string[]): GridState {
  const hidden = Object.fromEntries(hiddenFields.map((field) => [field, false]));
  const columnVisibilityModel = { ...hidden, ...state.columns?.columnVisibilityModel };
  return { ...state, columns: { ...state.columns, columnVisibilityModel } };
}
