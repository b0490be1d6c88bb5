import { useEffect, useMemo, useRef, useState, type ReactNode, type Ref, type RefObject } from 'react';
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

const PAGE_SIZES = [100, 250, 500];

type GridName = 'classicalRaceControl' | 'raceControl';
type KeptOfGrid = Record<`${GridName}GridState`, GridState> & Record<`${GridName}SelectedRows`, string[]>;

interface RaceControlGridProps<Row> extends RaceControlProps<unknown> {
  /** What the names begin with under which the tab keeps layout and selection. */
  keptAs: GridName;
  columns: readonly GridColumn<Row>[];
  hiddenAtFirst: readonly string[];
  rows: readonly Row[];
  apiRef?: Ref<GridHandle>;
  /** Stand in the toolbar, after the bib field and the start time. */
  controls: ReactNode;
  menuOf: (participants: readonly ActionParticipant[], clicked: Row) => readonly ContextMenuOption[];
}

/** The operator's live table of one race, with the bib field and the start control. */
export function RaceControlGrid<Row extends ActionParticipant>(props: RaceControlGridProps<Row>) {
  const { event_token, raceToken, keptAs, page, rows } = props;
  const { t } = useTranslation();
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  const [kept, keep] = useTabValues<KeptOfGrid>(props.tabId);
  const [initialState] = useState(() => {
    const columnVisibilityModel = Object.fromEntries(props.hiddenAtFirst.map((field) => [field, false]));
    return kept[`${keptAs}GridState`] ?? { columns: { columnVisibilityModel } };
  });
  const { search } = page;
  const filterModel = useMemo(() => ({ items: [], quickFilterValues: search ? [search] : [] }), [search]);
  const bibField = useRef<HTMLInputElement>(null);
  useStrayBibs(bibField);

  /** Participants chosen on other pages are known by their tokens only. */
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
        minWidth={960}
        loading={page.loading}
        noRowsLabel={t('No participants to show')}
        noResultsLabel={t('No participants to show')}
        paginationMode="server"
        rowCount={page.rowCount}
        pageSizeOptions={PAGE_SIZES}
        paginationModel={page.paging}
        onPaginationModelChange={page.onPagingChange}
        filterModel={filterModel}
        onFilterModelChange={page.onFilterChange}
        initialState={initialState}
        onStateChange={({ pagination: _page, filter: _filter, ...layout }) =>
          keep({ [`${keptAs}GridState`]: layout })
        }
        selectedIds={kept[`${keptAs}SelectedRows`]}
        onSelectionChange={(tokens) => keep({ [`${keptAs}SelectedRows`]: tokens })}
        rowMenu={({ selection, row }) => props.menuOf(selection.map(participantOf), row)}
        onRowOpen={openParticipant}
        toolbar={
          <RaceControlToolbar>
            <QuickPassingEntry
              size="small"
              event_token={event_token}
              raceToken={raceToken}
              fieldRef={bibField}
            />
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
