/*
 * Edits the filters of the grid as a list of rows, each with a column, an operator and a value.
 * The list is kept locally, so that the inputs follow the typing at once, and every change passes
 * through `apply`, which also hands the complete list to the grid. This happens immediately,
 * except for typed values when the server filters, which wait for a pause. One timer serves all
 * rows, so a newer change replaces one that is still waiting.
 */
import AddIcon from '@mui/icons-material/AddRounded';
import CloseIcon from '@mui/icons-material/CloseRounded';
import { Box, Button, IconButton, MenuItem, Popover, TextField } from '@mui/material';
import { useRef, useState } from 'react';
import { useGrid } from '../state/GridContext';
import type { GridFilterItem } from '../state/gridHandle';
import type { GridLocaleText } from './gridTexts';
import { operatorNeedsValue, operatorsOf } from '../rows/filterRows';

/**
 * Counted from the last key press: five letters typed 100 ms apart cause one request for
 * filtering, 900 ms after the first letter.
 */
const SERVER_DEBOUNCE_MS = 500;

interface GridFilterPanelProps {
  /** The column from whose menu the panel was opened. If the column has no filter yet, an empty filter is added. */
  field: string;
  position: { top: number; left: number };
  onClose: () => void;
}

export function GridFilterPanel({ field, position, onClose }: GridFilterPanelProps) {
  const { columns, texts, filterModel, setFilterModel, canFilterBy, onServer } = useGrid();
  // A ref keeps the timer across renders, so that a later change can cancel it.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Starts with the first operator of the column, so `operatorsOf` must return at least one, even
  // for an unknown field. Choosing another column in a row also uses this, which resets operator
  // and value, since the old ones may not suit the new column.
  const newItem = (forField: string): GridFilterItem => ({
    field: forField,
    is_custom: columns.get(forField)?.isCustomField,
    operator: operatorsOf(columns.get(forField))[0]!,
    value: '',
  });
  // The added empty filter exists only in this list until the first change. With a filter on
  // `gender` and the panel opened from `club`, two rows appear but the grid still filters by
  // `gender` alone.
  const [items, setItems] = useState(() =>
    filterModel.items.some((item) => item.field === field)
      ? filterModel.items
      : [...filterModel.items, newItem(field)],
  );
  const apply = (changed: GridFilterItem[], logicOperator = filterModel.logicOperator, delay = 0) => {
    setItems(changed);
    // Must come before the new filter is applied, or an older list that is still waiting would
    // overwrite it later. Nothing is lost, because `changed` already contains the earlier edits.
    clearTimeout(timer.current);
    // The spread keeps the rest of the model, such as the words of the quick search.
    const filter = () => setFilterModel({ ...filterModel, items: changed, logicOperator });
    // The timer keeps running if the panel closes, so that the last change is not lost.
    if (delay > 0) timer.current = setTimeout(filter, delay);
    else filter();
  };
  // Merges the changes into one row and leaves the others as they are, so a new operator keeps the
  // typed value. Passing `undefined` selects the default of `apply`, which is the current logic
  // operator.
  const change = (index: number, changes: Partial<GridFilterItem>, delay = 0) =>
    apply(
      items.map((item, other) => (other === index ? { ...item, ...changes } : item)),
      undefined,
      delay,
    );
  // Columns without a header name are left out, because their entry in the list would have no
  // text.
  const filterable = [...columns.values()].filter((column) => canFilterBy(column) && column.headerName);

  // Controls that do not apply are hidden with `visibility`, not removed, so that they keep their
  // space and the rows stay aligned.
  return (
    <Popover
      open
      onClose={onClose}
      anchorReference="anchorPosition"
      anchorPosition={position}
      slotProps={{ paper: { sx: { p: 1.5, bgcolor: 'custom.menuBackground' } } }}
    >
      {items.map((item, index) => (
        <Box key={index} sx={{ display: 'flex', gap: 1, mb: 1, alignItems: 'center' }}>
          <IconButton
            size="small"
            aria-label={texts.filterPanelDeleteIconLabel}
            onClick={() => apply(items.filter((_, other) => other !== index))}
          >
            <CloseIcon fontSize="small" />
          </IconButton>
          {items.length > 1 && (
            <TextField
              select
              size="small"
              label={texts.filterPanelLogicOperator}
              sx={{ width: 90, visibility: index === 0 ? 'hidden' : undefined }}
              value={filterModel.logicOperator ?? 'and'}
              onChange={(event) => apply(items, event.target.value as 'and' | 'or')}
            >
              <MenuItem value="and">{texts.filterPanelOperatorAnd}</MenuItem>
              <MenuItem value="or">{texts.filterPanelOperatorOr}</MenuItem>
            </TextField>
          )}
          <TextField
            select
            size="small"
            label={texts.filterPanelColumns}
            sx={{ width: 150 }}
            value={item.field}
            onChange={(event) => change(index, newItem(event.target.value))}
          >
            {filterable.map((column) => (
              <MenuItem key={column.field} value={column.field}>
                {column.headerName}
              </MenuItem>
            ))}
          </TextField>
          <TextField
            select
            size="small"
            label={texts.filterPanelOperator}
            sx={{ width: 160 }}
            value={item.operator}
            onChange={(event) => change(index, { operator: event.target.value })}
          >
            {operatorsOf(columns.get(item.field)).map((operator) => (
              <MenuItem key={operator} value={operator}>
                {operatorText(texts, operator)}
              </MenuItem>
            ))}
          </TextField>
          <TextField
            autoFocus={index === items.length - 1}
            size="small"
            label={texts.filterPanelInputLabel}
            placeholder={texts.filterPanelInputPlaceholder}
            sx={{ width: 170, visibility: operatorNeedsValue(item.operator) ? undefined : 'hidden' }}
            value={item.value ?? ''}
            onChange={(event) =>
              change(index, { value: event.target.value }, onServer ? SERVER_DEBOUNCE_MS : 0)
            }
          />
        </Box>
      ))}
      <Box sx={{ display: 'flex', justifyContent: 'space-between' }}>
        <Button
          size="small"
          variant="text"
          startIcon={<AddIcon />}
          onClick={() => apply([...items, newItem(field)])}
        >
          {texts.filterPanelAddFilter}
        </Button>
        <Button size="small" variant="text" disabled={items.length === 0} onClick={() => apply([])}>
          {texts.filterPanelRemoveAll}
        </Button>
      </Box>
    </Popover>
  );
}

function operatorText(texts: GridLocaleText, operator: string): string {
  // For example, `isEmpty` becomes `filterOperatorIsEmpty`. The cast turns off the type check for
  // this key, so each operator needs a text with exactly such a name.
  const name =
    `filterOperator${operator.charAt(0).toUpperCase()}${operator.slice(1)}` as keyof GridLocaleText;
  return texts[name] as string;
}
