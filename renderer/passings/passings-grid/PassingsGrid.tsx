import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import type { Passing } from '../../domain/generated/records';
import type { AnyColumn } from '../../grids/columns/columnModel';
import { formatPassingTimeCell } from '../../grids/columns/passingColumns';
import { DataGrid } from '../../grids/DataGrid';
import type { DataGridProps } from '../../grids/dataGridProps';
import { GridExportMenu } from '../../grids/export/GridExportMenu';
import type { GridState } from '../../grids/state/gridHandle';
import { GridQuickFilter } from '../../grids/frame/GridQuickFilter';
import { GridToolbar } from '../../grids/frame/GridToolbar';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { usePassingVideoMenu } from '../../participants/actions/passingVideos';
import { openParticipant } from '../../participants/openParticipant';
import { stripServerGridState } from '../../participants/participants-grid/participantsGridModel';
import { useTabValues } from '../../tabs/useTabValues';
import { MoveReadingsDialog } from '../../participants/actions/MoveReadingsDialog';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { QuickPassingEntry } from '../quick-entry/QuickPassingEntry';
import type { PassingsGridLayout } from './passingsGridModel';
import { usePassingsColumns } from './usePassingsColumns';
import type { PassingsPage } from './usePassingsPage';
import { usePassingsGridActions, type PassingsGridActionsInput } from './usePassingsGridActions';

interface PassingsGridProps extends PassingsGridActionsInput {
  tabId: string;
  layout: PassingsGridLayout;
  height: number;
}

const tokenOf = (passing: Passing) => passing.passing_token ?? '';

export function PassingsGrid(props: PassingsGridProps) {
  const { tabId, page, layout, height } = props;
  const { rows, rowCount, isLoading, hasFailed, hasPage } = page;
  const { t } = useTranslation();
  const [kept, keep] = useTabValues<{ selectedRows: string[]; gridState: GridState }>(tabId);
  const columns = usePassingsColumns(layout);
  const [initialState] = useState(() => stripServerGridState(kept.gridState, defaultState(layout)));
  const onScroll = useNewestOnScreen(page, kept.gridState);
  const actions = usePassingsGridActions(props, () => keep({ selectedRows: [] }));
  const videoMenuOf = usePassingVideoMenu();
  // Deselects passings that are no longer on the page, so that the operator cannot delete them without seeing them.
  const selectedIds = useMemo(() => {
    const shown = new Set(rows.map(tokenOf));
    return (kept.selectedRows ?? []).filter((token) => shown.has(token));
  }, [kept.selectedRows, rows]);

  return (
    <>
      {hasFailed && hasPage && (
        <Alert severity="error" sx={{ mb: 1 }}>
          {t('Unable to refresh passings. Showing the last loaded page.')}
        </Alert>
      )}
      <DataGrid
        label={t('Passings')}
        columns={columns}
        rows={rows}
        getRowId={tokenOf}
        height={height}
        loading={!hasPage}
        error={hasFailed && !hasPage ? t('Unable to load passings.') : null}
        onRetry={() => void props.refreshAllPassings()}
        noRowsLabel={t('No passings to show')}
        noResultsLabel={t('No passings to show')}
        paginationMode="server"
        rowCount={rowCount}
        readPart={page.readPart}
        pageSizeOptions={layout.pageSizes}
        paginationModel={page.paginationModel}
        onPaginationModelChange={page.onPaginationModelChange}
        filterModel={page.filterModel}
        onFilterModelChange={page.onFilterModelChange}
        onScroll={onScroll}
        initialState={initialState}
        onStateChange={(state) => keep({ gridState: stripServerGridState(state, {}) })}
        selectedIds={selectedIds}
        onSelectionChange={(selectedRows) => keep({ selectedRows })}
        rowMenu={({ selection, row }) => [...videoMenuOf(row), ...actions.menuOf(selection)]}
        onRowOpen={({ participant_token, bib, name, lastname }) =>
          openParticipant({ participant_token, bib, name, lastname })
        }
        toolbar={
          <PassingsToolbar
            scope={props.scope}
            layout={layout}
            device={columns.filter(({ field }) => field === 'device_name') as AnyColumn[]}
          />
        }
        footer={
          <GridRefreshFooter
            refreshActive={rowCount > 0 && (isLoading || actions.isBusy)}
            refreshLabel={t('Refreshing passings')}
          />
        }
      />
      <ConfirmationDialog
        open={actions.pendingDeletion.length > 0}
        title={t('Delete selected passings?')}
        description={`${t(
          'You can exclude passings by changing their status in the participant edit view. The delete operation cannot be undone. Are you sure you want to proceed?',
        )} ${t('Passings to be deleted: {{count}}', { count: actions.pendingDeletion.length })}`}
        isLoading={actions.isDeleting}
        handleAccept={() => void actions.acceptDeletion()}
        handleClose={actions.cancelDeletion}
      />
      <MoveReadingsDialog {...actions} />
      {actions.participantActionDialogs}
    </>
  );
}

/** Tells the page whether it can add new passings without moving the rows under the mouse. */
function useNewestOnScreen(
  { rowCount, paginationModel, setShowsNewest }: PassingsPage,
  gridState: GridState | undefined,
): DataGridProps<Passing>['onScroll'] {
  const [isAtTop, setAtTop] = useState(true);
  const [isAtEnd, setAtEnd] = useState(false);
  const [sort] = gridState?.sorting?.sortModel ?? [];
  const isOldestFirst = sort?.field === 'timestamp' && sort.sort === 'asc';
  const isFull = rowCount >= paginationModel.pageSize;
  const showsNewest = isOldestFirst ? isAtEnd || !isFull : isAtTop;
  useEffect(() => setShowsNewest(showsNewest), [setShowsNewest, showsNewest]);
  return (position) => {
    setAtTop(position.isAtTop);
    setAtEnd(position.isAtEnd);
  };
}

function defaultState({ hiddenByDefault }: PassingsGridLayout): GridState {
  const hidden = [
    'participant_token',
    'passing_token',
    'gender',
    'age_group',
    'device_name',
    ...hiddenByDefault,
  ];
  return { columns: { columnVisibilityModel: Object.fromEntries(hidden.map((field) => [field, false])) } };
}

interface PassingsToolbarProps extends Pick<PassingsGridProps, 'scope' | 'layout'> {
  /** Exports always include the device, although the grid usually hides it. */
  device: readonly AnyColumn[];
}

function PassingsToolbar({ scope, layout, device }: PassingsToolbarProps) {
  const timekeeping = useAppConfiguration().eventConfig?.timekeeping;
  const fieldFormatters = { race_time_millis: (value: unknown) => formatPassingTimeCell(value, timekeeping) };
  return (
    <GridToolbar>
      <QuickPassingEntry {...scope} size="small" />
      <Box sx={{ flex: 1 }} />
      <GridQuickFilter debounceMs={600} />
      <GridExportMenu
        fileName={layout.fileName}
        title={layout.reportTitle}
        fieldFormatters={fieldFormatters}
        otherColumns={device}
      />
    </GridToolbar>
  );
}
