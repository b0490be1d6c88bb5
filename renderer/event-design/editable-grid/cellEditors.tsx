import Checkbox from '@mui/material/Checkbox';
import InputBase from '@mui/material/InputBase';
import MenuItem from '@mui/material/MenuItem';
import Select from '@mui/material/Select';
import type { Theme } from '@mui/material/styles';
import { useEffect, useEffectEvent, useState } from 'react';
import { CellChip, chipBackground } from '../../grids/columns/cellParts';
import type { GridEditCell } from '../../grids/columns/columnModel';
import type { Choice } from '../../ui/dialogs/ChoiceField';

type EditCell = Pick<GridEditCell<unknown>, 'value' | 'typedKey' | 'setValue' | 'finish'>;

const labelOf = (options: readonly Choice[], value: unknown) =>
  options.find((option) => option.value === value)?.label ?? String(value ?? '');

/** `none` is the label of the chip that is shown if nothing is chosen. */
export function choiceChips(
  values: readonly unknown[],
  options: readonly Choice[],
  none: string,
  theme: Theme,
) {
  const labels = values.length > 0 ? values.map((value) => labelOf(options, value)) : [none];
  return labels.map((label, index) => (
    <CellChip key={index} color={chipBackground(theme, 20)} style={{ marginRight: 4 }}>
      {label}
    </CellChip>
  ));
}

interface ChoiceEditorProps {
  cell: EditCell;
  label: string;
  options: readonly Choice[];
  multiple?: boolean;
}

/** The list opens immediately, and the edit ends when the list closes. */
export function ChoiceEditor({ cell, label, options, multiple = false }: ChoiceEditorProps) {
  const value = multiple ? ((cell.value ?? []) as string[]) : (cell.value as string | null);
  const shown = multiple
    ? (value as string[]).filter((each) => options.some((option) => option.value === each))
    : value;
  return (
    <Select
      defaultOpen
      fullWidth
      multiple={multiple}
      input={<InputBase sx={{ px: 1, fontSize: 'inherit' }} />}
      inputProps={{ 'aria-label': label }}
      value={multiple || options.some((option) => option.value === shown) ? shown : ''}
      renderValue={(chosen) =>
        [chosen]
          .flat()
          .map((each) => labelOf(options, each))
          .join(', ')
      }
      onChange={({ target }) => cell.setValue(target.value)}
      onClose={cell.finish}
      MenuProps={{ disableRestoreFocus: true }}
    >
      {options.map((option) => (
        <MenuItem key={option.value} value={option.value} dense>
          {multiple && (
            <Checkbox
              size="small"
              tabIndex={-1}
              checked={Boolean(shown?.includes(option.value))}
              sx={{ p: 0, mr: 1 }}
            />
          )}
          {option.label}
        </MenuItem>
      ))}
    </Select>
  );
}

interface TypedEditorProps {
  cell: EditCell;
  label: string;
  /** Called after each key press, and with null when the edit ends or is cancelled. */
  onType: (text: string | null) => void;
}

export function LiveTextEditor({ cell, label, onType }: TypedEditorProps) {
  const [text, setText] = useState(cell.typedKey ?? String(cell.value ?? ''));
  const type = (typed: string) => {
    setText(typed);
    cell.setValue(typed);
    onType(typed);
  };
  const begin = useEffectEvent(() => cell.typedKey !== undefined && type(cell.typedKey));
  const end = useEffectEvent(() => onType(null));
  useEffect(() => {
    begin();
    return () => end();
  }, []);

  return (
    <InputBase
      autoFocus
      fullWidth
      value={text}
      inputProps={{ 'aria-label': label, inputMode: 'numeric' }}
      onFocus={({ target }) => cell.typedKey === undefined && target.select()}
      onChange={({ target }) => type(target.value)}
      sx={{ px: 1, fontSize: 'inherit' }}
    />
  );
}
