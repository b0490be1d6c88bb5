/*
 * Builds the column definitions of the groups grid, including how cells are drawn and edited. Most
 * edits go through the grid's own edit mode, but the ranking checkbox can also be clicked
 * directly, and then it calls `commit` with just that one change.
 */
import Checkbox from '@mui/material/Checkbox';
import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import { normalizeRankingExclusions, isGroupRankable } from '../../domain/rules/participantGroupRules';
import { CellChip } from '../../grids/columns/cellParts';
import type { GridColumn } from '../../grids/columns/columnModel';
import { choiceChips, ChoiceEditor } from '../editable-grid/cellEditors';
import { groupLabelColor, type GroupRow } from './groupsModel';

export function groupColumns(
  t: TFunction,
  theme: Theme,
  commit: (row: GroupRow, change: Partial<GroupRow>) => void,
): GridColumn<GroupRow>[] {
  // The chips and the editor share this list, so a stored value has the same name in both.
  const scopes = [
    { value: 'OVERALL', label: t('Overall') },
    { value: 'GENDER', label: t('Gender') },
    { value: 'AGE_GROUP', label: t('Age group') },
  ];
  // `as const` keeps 'small' a literal type, which the `size` prop requires. The label is needed
  // because the checkbox has no visible text of its own.
  const tickBox = {
    size: 'small',
    slotProps: { input: { 'aria-label': t('Own ranking') } },
    sx: { p: 0.5 },
  } as const;
  return [
    {
      field: 'label',
      headerName: t('Group label'),
      flex: 1,
      resizable: false,
      // The label is the key under which a group is saved and deleted, so it can be typed only
      // while the row has none.
      editable: (row) => !row.label,
      renderCell: ({ row }) =>
        row.label && <CellChip color={groupLabelColor(row, theme)}>{row.label}</CellChip>,
    },
    {
      field: 'time_difference',
      headerName: t('Time difference seconds (optional)'),
      flex: 1,
      resizable: false,
      editable: true,
    },
    {
      field: 'is_rankable',
      headerName: t('Own ranking'),
      width: 150,
      editable: true,
      renderHeader: () => (
        <span data-tooltip={t('New groups have own ranking disabled by default')}>{t('Own ranking')}</span>
      ),
      // A click saves at once, without edit mode. The negative `tabIndex` keeps these checkboxes
      // out of the Tab order.
      renderCell: ({ row }) => (
        <Checkbox
          {...tickBox}
          tabIndex={-1}
          checked={isGroupRankable(row)}
          onChange={(_event, is_rankable) => commit(row, { is_rankable })}
        />
      ),
      // Only an explicit false is shown as unticked, so a null value appears ticked. The change
      // stays in the cell until the edit is committed.
      renderEditCell: ({ value, setValue }) => (
        <Checkbox
          {...tickBox}
          autoFocus
          checked={value !== false}
          onChange={(_event, isOn) => setValue(isOn)}
        />
      ),
    },
    {
      field: 'ranking_exclusions',
      headerName: t('Exclude from rankings'),
      flex: 1.4,
      minWidth: 260,
      sortable: false,
      resizable: false,
      editable: true,
      renderCell: ({ row }) => choiceChips(normalizeRankingExclusions(row), scopes, t('None'), theme),
      renderEditCell: (cell) => (
        <ChoiceEditor cell={cell} label={t('Exclude from rankings')} options={scopes} multiple />
      ),
    },
  ];
}
