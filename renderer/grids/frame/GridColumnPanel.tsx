/*
 * Lists the columns that may be hidden, with a search field, a checkbox for each and buttons to
 * hide or show them all. Each change goes to the grid through its handle and also into a local
 * copy of the visibility, from which the checkboxes are drawn. Both must change together, or the
 * ticks would no longer match the grid.
 */
import { Box, Button, Checkbox, FormControlLabel, Popover, TextField } from '@mui/material';
import { useState } from 'react';
import { searchText } from '../../domain/formats/searchText';
import type { AnyColumn } from '../columns/columnModel';
import { columnName } from '../rows/columnValue';
import { useGrid } from '../state/GridContext';

interface GridPanelProps {
  position: { top: number; left: number };
  onClose: () => void;
}

export function GridColumnPanel({ position, onClose }: GridPanelProps) {
  const { columns, texts, handle } = useGrid();
  const [search, setSearch] = useState('');
  // Read from the grid once, when the panel mounts. A field that is absent counts as visible, so
  // an empty model ticks every checkbox.
  const [visibility, setVisibility] = useState(
    () => handle.exportState().columns?.columnVisibilityModel ?? {},
  );

  // Columns with `hideable: false` are not listed, and the two buttons at the bottom leave them
  // alone as well.
  const hideable = [...columns.values()].filter((column) => column.hideable ?? true);
  // The name and the search pass through the same function, so that they are compared in the same
  // form. The search narrows only the list: the buttons still act on all of `hideable`.
  const found = hideable.filter((column) => searchText(columnName(column)).includes(searchText(search)));
  // Takes a list, so that a single checkbox and the buttons for all columns share one path.
  const show = (shown: readonly AnyColumn[], visible: boolean) => {
    for (const { field } of shown) handle.setColumnVisible(field, visible);
    // One update covers the whole list. Separate updates for each column would all start from the
    // same old `visibility`, and only the last would remain. For example, `{ bib: false }` and
    // hiding `club` give `{ bib: false, club: false }`.
    setVisibility({ ...visibility, ...Object.fromEntries(shown.map(({ field }) => [field, visible])) });
  };

  return (
    <Popover
      open
      onClose={onClose}
      anchorReference="anchorPosition"
      anchorPosition={position}
      slotProps={{ paper: { sx: { width: 280, bgcolor: 'custom.menuBackground' } } }}
    >
      <Box sx={{ p: 1.5, pb: 0.5 }}>
        <TextField
          autoFocus
          fullWidth
          size="small"
          placeholder={texts.columnsManagementSearchTitle}
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
      </Box>
      <Box sx={{ maxHeight: 320, overflowY: 'auto', px: 1.5 }}>
        {found.map((column) => (
          <FormControlLabel
            key={column.field}
            sx={{ display: 'flex', mr: 0, '& .MuiFormControlLabel-label': { fontSize: 13.5 } }}
            label={columnName(column)}
            control={
              <Checkbox
                size="small"
                checked={visibility[column.field] !== false}
                onChange={(_, checked) => show([column], checked)}
              />
            }
          />
        ))}
        {found.length === 0 && (
          <Box sx={{ p: 1, color: 'text.secondary' }}>{texts.columnsManagementNoColumns}</Box>
        )}
      </Box>
      <Box sx={{ display: 'flex', justifyContent: 'space-between', p: 1 }}>
        <Button size="small" variant="text" onClick={() => show(hideable, false)}>
          {texts.columnsPanelHideAllButton}
        </Button>
        <Button size="small" variant="text" onClick={() => show(hideable, true)}>
          {texts.columnsPanelShowAllButton}
        </Button>
      </Box>
    </Popover>
  );
}
