/*
 * Shows the passings of a participant in a grid whose row menu deletes them, reprocesses them or
 * changes their status. The component itself keeps just the selected row ids; `usePassingActions`
 * takes the props and returns the rows to show, the busy flags and the operations. Menu entries
 * call these operations with the selection that the grid passes in. A deletion waits for the
 * confirmation dialog, and reprocessing can wait for an answer in the dialog about moved readings.
 * Columns are chosen by race type, then filtered and sized for the page or the drawer.
 */
import { useTheme } from '@mui/material/styles';
import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Passing } from '../../domain/generated/records';
import { readerAddresses } from '../../domain/stores/readerAddresses';
import { useStoreSnapshot } from '../../domain/stores/useStoreSnapshot';
import type { ColumnFactoryOptions, GridColumn } from '../../grids/columns/columnModel';
import * as columns from '../../grids/columns/passingColumns';
import { DataGrid } from '../../grids/DataGrid';
import { GridRefreshFooter } from '../../grids/panels/GridRefreshFooter';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { MoveReadingsDialog } from '../actions/MoveReadingsDialog';
import { buildPassingContextMenuOptions } from '../actions/passingsMenu';
import { usePassingVideoMenu } from '../actions/passingVideos';
import { AddPassingToolbar } from './AddPassingToolbar';
import { InitialReadingMissingSwitch, type InitialReadingControl } from './InitialReadingMissingSwitch';
import { usePassingActions, type PassingActionsInput } from './usePassingActions';

export interface ParticipantPassingsGridProps extends PassingActionsInput {
  participant_chip?: string | null;
  timekeeping?: string | null;
  /**
   * The toolbar with the button for adding a passing appears only if this is set.
   */
  setOpenAddPassingDialog?: (isOpen: boolean) => void;
  isTT?: boolean;
  /**
   * If set, its values are spread into a switch at the start of the footer.
   */
  initialReadingControl?: InitialReadingControl | null;
  height?: number | string;
  /**
   * If this is empty, the page layout applies. Any mode switches to the drawer widths and hides
   * the day in times; 'narrow' and 'medium' also drop columns.
   */
  drawerLayoutMode?: 'narrow' | 'medium' | 'wide' | null;
}

export function ParticipantPassingsGrid(props: ParticipantPassingsGridProps) {
  const { initialReadingControl, setOpenAddPassingDialog, height = 300 } = props;
  const { t } = useTranslation();
  const [selectedIds, setSelectedIds] = useState<string[]>([]);
  // The grid must render the passings returned here and not those in the props, because a new
  // status is shown before the backend confirms it and is taken back after a refusal.
  const actions = usePassingActions(props);
  const videoMenuOf = usePassingVideoMenu();
  const { passings, pendingDeletion, isDeleting, isReprocessing, isChangingStatus } = actions;

  return (
    <>
      <DataGrid
        label={t('Passings')}
        columns={usePassingColumns(props)}
        rows={passings}
        getRowId={(passing) => passing.passing_token ?? ''}
        height={height}
        columnMenu={false}
        reorderableColumns={false}
        noRowsLabel={t('No passings to show')}
        toolbar={
          setOpenAddPassingDialog && <AddPassingToolbar onAddRow={() => setOpenAddPassingDialog(true)} />
        }
        footer={
          <GridRefreshFooter
            leadingContent={
              initialReadingControl && <InitialReadingMissingSwitch {...initialReadingControl} />
            }
          />
        }
        selectedIds={selectedIds}
        onSelectionChange={setSelectedIds}
        rowMenu={({ selection, row }) => [
          ...videoMenuOf(row),
          ...buildPassingContextMenuOptions({
            t,
            selection,
            rows: passings,
            isDeleting,
            isReprocessing,
            isChangingStatus,
            // Marks the passings as pending, which opens the confirmation dialog below. The
            // backend is called when the operator accepts.
            onDelete: () => actions.askDeletion(selection),
            onReprocess: () => void actions.reprocess(selection),
            onSetStatus: (status) => void actions.setStatus(selection, status),
          }),
        ]}
      />
      <ConfirmationDialog
        open={pendingDeletion.length > 0}
        title={t('Delete participant passing?')}
        description={`${t(
          'You can exclude passings by changing their status. The delete operation cannot be undone. Are you sure you want to proceed?',
        )} ${t('Passings to be deleted: {{count}}', { count: pendingDeletion.length })}`}
        isLoading={isDeleting}
        handleAccept={() => void actions.acceptDeletion()}
        handleClose={actions.cancelDeletion}
      />
      <MoveReadingsDialog {...actions} />
    </>
  );
}

/**
 * Builds the column list and keeps the same array until one of its inputs changes, so a new
 * selection, for example, does not hand new column definitions to the grid.
 */
function usePassingColumns(props: ParticipantPassingsGridProps): GridColumn<Passing>[] {
  const { participant_chip: participantChip, timekeeping, isTT = false, drawerLayoutMode } = props;
  const { t } = useTranslation();
  const theme = useTheme();
  // Read through the store hook and listed as a dependency below, so that changed reader addresses
  // rebuild the columns.
  const addresses = useStoreSnapshot(readerAddresses);
  return useMemo(() => {
    const options = {
      t,
      theme,
      timekeeping,
      participantChip,
      showReferenceChipTrace: true,
      hidesDay: Boolean(drawerLayoutMode),
      readerAddresses: addresses,
    };
    const hidden = hiddenFields(drawerLayoutMode);
    // 'wide' hides nothing but still uses the drawer widths.
    const widths = drawerLayoutMode ? drawerWidths : pageWidths;
    // The widths are spread last and so win over those from the column factory. A field without an
    // entry spreads `undefined`, which changes nothing.
    return (isTT ? timeTrialColumns : classicalColumns)(options)
      .filter(({ field }) => !hidden.includes(field))
      .map((column) => ({ ...column, ...widths[column.field] }));
  }, [t, theme, timekeeping, participantChip, isTT, drawerLayoutMode, addresses]);
}

/**
 * Returns the fields to remove. An empty mode and 'wide' keep every column, 'medium' drops the
 * timestamp and the device, and 'narrow' drops the lap id as well.
 */
function hiddenFields(mode: ParticipantPassingsGridProps['drawerLayoutMode']): readonly string[] {
  if (!mode || mode === 'wide') return [];
  return mode === 'narrow' ? ['timestamp', 'device_name', 'lap_id'] : ['timestamp', 'device_name'];
}

/**
 * A key set to `undefined` differs from a missing key: `flex: undefined` overwrites the flex of
 * the column, so that the fixed width beside it takes effect.
 */
type ColumnWidths = Partial<
  Record<string, Pick<GridColumn<Passing>, 'width' | 'flex' | 'minWidth' | 'maxWidth'>>
>;

/**
 * On the page, the status column takes up the space that the other columns leave.
 */
const pageWidths: ColumnWidths = { status: { flex: 1 } };

/** Wide enough for every language. In a time trial, the operator may have to scroll to the device column. */
const drawerWidths: ColumnWidths = {
  checkpoint_name: { minWidth: 94 },
  lap_id: { width: 63 },
  lap_no: { width: 63 },
  sector_seq: { width: 65 },
  race_time_millis: { flex: undefined, width: 95 },
  timestamp: { flex: undefined, minWidth: 80, width: 80 },
  status: { flex: 2, minWidth: 125, maxWidth: 210 },
  device_name: { minWidth: 91, width: 91 },
};

/**
 * The array order is the display order. Each factory gets the same options object.
 */
const classicalColumns = (options: ColumnFactoryOptions) => [
  columns.checkpointNameColumn(options),
  columns.lapIdColumn(options),
  columns.passingRaceTimeColumn(options),
  columns.timestampColumn(options),
  columns.passingStatusColumn(options),
  columns.deviceNameColumn(options),
];

/**
 * Shows the lap number and the sector where a classical race has the lap id; the other columns and
 * their order are the same.
 */
const timeTrialColumns = (options: ColumnFactoryOptions) => [
  columns.checkpointNameColumn(options),
  columns.passingLapNoColumn(options),
  columns.sectorSeqColumn(options),
  columns.passingRaceTimeColumn(options),
  columns.timestampColumn(options),
  columns.passingStatusColumn(options),
  columns.deviceNameColumn(options),
];
