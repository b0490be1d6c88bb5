import { Box, MenuItem, Select } from '@mui/material';
import { createContext, useContext, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import { IGNORED_COLUMN, type ColumnMatching, type FileTable } from '../../ui/files/fileTable';
import { ImportPreviewGrid, type PreviewColumn } from './ImportPreviewGrid';

interface Matcher {
  /** The fields that the operator can assign to a column. The menu also contains "(ignore)". */
  targets: readonly Choice[];
  matching: ColumnMatching;
  isExclusive?: boolean;
  onMatch: (column: string, target: string) => void;
}

/**
 * Column headers read the assigned fields from this context, so the grid needs no new column definitions after a
 * choice.
 */
const MatcherContext = createContext<Matcher | null>(null);

/** Shows a preview of the file, in which the operator assigns a field to each column. */
export function ColumnMatchingGrid({
  table,
  loading,
  ...matcher
}: Matcher & { table: FileTable; loading: boolean }) {
  const columns = useMemo(
    () =>
      table.columns.map((column, position): PreviewColumn<string[]> => ({
        headerName: column,
        minWidth: 220,
        valueOf: (row) => row[position],
        renderHeader: () => <ColumnHead column={column} />,
      })),
    [table],
  );
  return (
    <MatcherContext value={matcher}>
      <ImportPreviewGrid columns={columns} rows={table.rows} loading={loading} />
    </MatcherContext>
  );
}

function ColumnHead({ column }: { column: string }) {
  const { t } = useTranslation();
  const { targets, matching, isExclusive, onMatch } = useContext(MatcherContext)!;
  const chosen = matching.get(column) ?? '';
  const taken = new Set(isExclusive ? matching.values() : []);
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
      <Box className="tvk-ellipsis" sx={{ maxWidth: 80 }}>
        {column}
      </Box>
      <Select
        variant="standard"
        displayEmpty
        value={chosen}
        onChange={({ target }) => onMatch(column, target.value)}
        renderValue={chosen ? undefined : () => t('Select...')}
        inputProps={{ 'aria-label': column }}
        sx={{ width: 112, flexShrink: 0, fontSize: 13, color: chosen ? 'text.primary' : 'text.secondary' }}
      >
        <MenuItem dense value={IGNORED_COLUMN.value}>
          {t(IGNORED_COLUMN.label)}
        </MenuItem>
        {targets.map(({ label, value }) => (
          <MenuItem dense key={value} value={value} disabled={value !== chosen && taken.has(value)}>
            {label}
          </MenuItem>
        ))}
      </Select>
    </Box>
  );
}
