/*
 * Shows one page of the reference table and lets the user edit or delete rows in place. The
 * columns stay stable while the current changes reach the cells through a context, so typing only
 * re-renders what reads that context. The text being edited lives in a single shared draft: the
 * value cells write to it, and the row buttons start, save or drop it. Paging is done by the
 * server, with the rows and the total supplied by the page object.
 */
import CheckIcon from '@mui/icons-material/CheckCircleOutlined';
import CloseIcon from '@mui/icons-material/Close';
import DeleteIcon from '@mui/icons-material/DeleteOutlined';
import EditIcon from '@mui/icons-material/EditOutlined';
import SaveIcon from '@mui/icons-material/SaveOutlined';
import { IconButton, Input, type IconButtonProps } from '@mui/material';
import { createContext, useContext, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { ChipBibReference } from '../../domain/generated/records';
import type { GridColumn } from '../../grids/columns/columnModel';
import { DataGrid } from '../../grids/DataGrid';
import { errorText } from '../../ui/toasts/toasts';
import { formatReferenceTimestamp, REFERENCE_PAGE_SIZES } from './referenceTableModel';
import type { ReferenceChanges } from './useReferenceChanges';
import type { ReferencePage } from './useReferencePage';

/** If the columns contained the changes, every key press would rebuild the columns. */
const ChangesContext = createContext<ReferenceChanges | null>(null);

/**
 * The grid and the row buttons both use this function, so the id put into the draft is the id the
 * grid knows the row by.
 */
const getRowId = ({ id }: ChipBibReference) => id ?? '';

export function ReferenceGrid({ page, changes }: { page: ReferencePage; changes: ReferenceChanges }) {
  const { t } = useTranslation();
  // The cell renderers may close over nothing but t. Any other value used here would go stale, as
  // the columns are rebuilt only when t changes.
  const columns = useMemo((): GridColumn<ChipBibReference>[] => {
    const fixed = { sortable: false, resizable: false };
    return [
      {
        ...fixed,
        field: 'chip_code',
        headerName: t('Chip / EPC'),
        flex: 1.35,
        minWidth: 210,
        renderCell: ({ row }) => <ValueCell row={row} field="chip_code" label={t('Chip / EPC')} />,
      },
      {
        ...fixed,
        field: 'bib',
        headerName: t('Bib'),
        flex: 0.7,
        minWidth: 100,
        renderCell: ({ row }) => <ValueCell row={row} field="bib" label={t('Bib')} />,
      },
      {
        ...fixed,
        field: 'updated_at',
        headerName: t('Updated'),
        width: 190,
        // The formatter ignores the cell value and reads the row, which keeps the timestamp in the
        // same format as in the rest of the dialog.
        valueFormatter: (_, row) => formatReferenceTimestamp(row.updated_at),
      },
      {
        ...fixed,
        field: 'actions',
        type: 'actions',
        headerName: t('Actions'),
        width: 100,
        align: 'right',
        renderCell: ({ row }) => <RowButtons row={row} />,
      },
    ];
  }, [t]);
  // With server paging the rows are just the current page, so the grid needs rowCount to know how
  // many pages there are.
  return (
    <ChangesContext value={changes}>
      <DataGrid<ChipBibReference>
        label={t('Reference table')}
        height={320}
        columns={columns}
        rows={page.rows}
        getRowId={getRowId}
        loading={page.loading}
        error={page.error && errorText(page.error)}
        onRetry={page.retry}
        noRowsLabel={t(page.emptyText)}
        columnMenu={false}
        paginationMode="server"
        rowCount={page.rowCount}
        pageSizeOptions={REFERENCE_PAGE_SIZES}
        paginationModel={page.paginationModel}
        onPaginationModelChange={page.turnTo}
      />
    </ChangesContext>
  );
}

/** The grid would otherwise handle arrow keys and spaces before React receives them. */
function keepKeys(input: HTMLInputElement | null): void {
  // The listener sits on the input element itself because React handles events further up, at its
  // root. Key presses therefore reach no React key handler above the input, but onChange still
  // works, as it relies on input events. Assigning the property replaces an earlier handler
  // instead of adding a second one, and the ref receives null on unmount.
  if (input) input.onkeydown = (event) => event.stopPropagation();
}

function ValueCell({
  row,
  field,
  label,
}: {
  row: ChipBibReference;
  field: 'chip_code' | 'bib';
  label: string;
}) {
  const { t } = useTranslation();
  // The context is null outside the provider, so this cell must be rendered within ReferenceGrid.
  const { edited, edit } = useContext(ChangesContext)!;
  // Both cells of a row edit the same draft, so the spread has to keep the other field. If the
  // draft holds chip C1 and bib 12, typing a 3 in the bib cell gives chip C1 and bib 123.
  if (edited && edited.id === row.id) {
    return (
      <Input
        fullWidth
        inputRef={keepKeys}
        inputProps={{ 'aria-label': label }}
        value={edited[field]}
        onChange={({ target }) => edit({ ...edited, [field]: target.value })}
        sx={{ fontSize: 'inherit' }}
      />
    );
  }
  return (
    <>
      <span className="tvk-ellipsis">{row[field]}</span>
      {field === 'bib' && row.participant_matched && (
        <CheckIcon
          color="success"
          titleAccess={t('Participant bib matched')}
          sx={{ ml: 0.5, fontSize: 16, verticalAlign: 'middle' }}
        />
      )}
    </>
  );
}

/**
 * There is one draft, so starting to edit another row replaces the unsaved text of the first.
 * Missing values become empty text, which keeps the inputs controlled.
 */
function RowButtons({ row }: { row: ChipBibReference }) {
  const { edited, edit, saveRow, deleteRow, isBusy } = useContext(ChangesContext)!;
  const id = getRowId(row);
  return edited?.id === id ? (
    <>
      <RowButton label="Save" disabled={isBusy} onClick={() => saveRow(edited)}>
        <SaveIcon fontSize="small" />
      </RowButton>
      <RowButton label="Cancel" onClick={() => edit(null)}>
        <CloseIcon fontSize="small" />
      </RowButton>
    </>
  ) : (
    <>
      <RowButton
        label="Edit"
        onClick={() => edit({ id, chip_code: row.chip_code ?? '', bib: row.bib ?? '' })}
      >
        <EditIcon fontSize="small" />
      </RowButton>
      <RowButton label="Delete" disabled={isBusy} onClick={() => deleteRow(id)}>
        <DeleteIcon fontSize="small" />
      </RowButton>
    </>
  );
}

/**
 * The label is a translation key, used for both the tooltip and the accessible name. The other
 * properties are spread last and can override the defaults.
 */
function RowButton({ label, ...button }: IconButtonProps & { label: string }) {
  const { t } = useTranslation();
  return <IconButton size="small" title={t(label)} aria-label={t(label)} {...button} />;
}
