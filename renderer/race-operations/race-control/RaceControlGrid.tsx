import { useMemo, useState, type ReactNode, type Ref } from 'react';
import { useTranslation } from 'react-i18next';
import type { GridColumn } from '../../grids/columns/columnModel';
import { DataGrid } from '../../grids/DataGrid';
import type { GridHandle, GridState } from '../../grids/state/gridHandle';
import type { ContextMenuOption } from '../../grids/panels/contextMenuOptions';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import type { ActionParticipant } from '../../participants/actions/participantActionsModel';
import { openParticipant } from '../../participants/openParticipant';
import { QuickPassingEntry } from '../../passings/quick-entry/QuickPassingEntry';
import { useTabValues } from '../../tabs/useTabValues';
import type { RaceControlProps } from './raceControlProps';
import { RaceControlToolbar } from './RaceControlToolbar';
import { RaceStartControl } from './RaceStartControl';

const RACE_CONTROL_PAGE_SIZE_OPTIONS = [100, 250, 500];

type GridName = 'classicalRaceControl' | 'raceControl';
type StoredGridState = Record<`${GridName}GridState`, GridState> &
  Record<`${GridName}SelectedRows`, string[]>;

interface RaceControlGridProps<Row> extends RaceControlProps<unknown> {
  /** Prefix of the keys under which the tab stores the grid's layout and selection. */
  stateKey: GridName;
  columns: readonly GridColumn<Row>[];
  hiddenAtFirst: readonly string[];
  rows: readonly Row[];
  apiRef?: Ref<GridHandle>;
  /** Shown after the bib field and the start time. */
  controls: ReactNode;
  menuOf: (participants: readonly ActionParticipant[], clicked: Row) => readonly ContextMenuOption[];
}

export function RaceControlGrid<Row extends ActionParticipant>(props: RaceControlGridProps<Row>) {
  const { event_token, raceToken, stateKey, page, rows } = props;
  const { t } = useTranslation();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  const [kept, keep] = useTabValues<StoredGridState>(props.tabId);
  const [initialState] = useState(() => {
    const columnVisibilityModel = Object.fromEntries(props.hiddenAtFirst.map((field) => [field, false]));
    return kept[`${stateKey}GridState`] ?? { columns: { columnVisibilityModel } };
  });
  const { search } = page;
  const filterModel = useMemo(() => ({ items: [], quickFilterValues: search ? [search] : [] }), [search]);

  /** For selected participants on other pages, only the token is known. */
  const participantOf = (token: string) =>
    rows.find((row) => row.participant_token === token) ?? { participant_token: token };

  return (
    <div ref={ref}>
      <DataGrid
        apiRef={props.apiRef}
        label={t('Race control')}
        columns={props.columns}
        rows={rows}
        getRowId={(row) => row.participant_token ?? ''}
        height={height}
        loading={page.loading}
        noRowsLabel={t('No participants to show')}
        noResultsLabel={t('No participants to show')}
        paginationMode="server"
        rowCount={page.rowCount}
        pageSizeOptions={RACE_CONTROL_PAGE_SIZE_OPTIONS}
        paginationModel={page.paging}
        onPaginationModelChange={page.onPagingChange}
        filterModel={filterModel}
        onFilterModelChange={page.onFilterChange}
        initialState={initialState}
        onStateChange={({ pagination: _page, filter: _filter, ...layout }) =>
          keep({ [`${stateKey}GridState`]: layout })
        }
        selectedIds={kept[`${stateKey}SelectedRows`]}
        onSelectionChange={(tokens) => keep({ [`${stateKey}SelectedRows`]: tokens })}
        rowMenu={({ selection, row }) => props.menuOf(selection.map(participantOf), row)}
        onRowOpen={openParticipant}
        toolbar={
          <RaceControlToolbar>
            <QuickPassingEntry size="small" event_token={event_token} raceToken={raceToken} />
            <RaceStartControl event_token={event_token} race={props.race} />
            {props.controls}
          </RaceControlToolbar>
        }
        footer={
          <GridRefreshFooter
            refreshActive={page.backgroundRefreshActive}
            refreshLabel={t('Refreshing race progress')}
          />
        }
      />
    </div>
  );
}
