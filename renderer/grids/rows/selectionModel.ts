export interface SelectionKeys {
  /** Whether Ctrl or Cmd is pressed. The click then adds or removes a single row. */
  toggle: boolean;
  /** Whether Shift is pressed. The click then adds all rows between the last selected row and the clicked row. */
  range: boolean;
}

/**
 * Returns the selection after a click on a row. A plain click selects only the clicked row, or deselects it if it was
 * selected. A click with Ctrl or Shift keeps the selected rows of other pages.
 */
export function selectRow(
  selected: readonly string[],
  clicked: string,
  keys: SelectionKeys,
  shownIds: readonly string[],
  anchor: string | null,
): string[] {
  if (keys.range && anchor !== null && shownIds.includes(anchor)) {
    const ends = [shownIds.indexOf(anchor), shownIds.indexOf(clicked)].sort((a, b) => a - b);
    const between = shownIds.slice(ends[0], ends[1]! + 1);
    return [...new Set([...selected, ...between])];
  }
  if (selected.includes(clicked)) return selected.filter((id) => id !== clicked);
  return keys.toggle || keys.range ? [...selected, clicked] : [clicked];
}

/**
 * Returns the rows to which a context menu applies. If the clicked row is selected, these are all selected rows on
 * screen. Otherwise, it is only the clicked row.
 * Selected rows that are not on screen are never included, so that operators cannot delete or disqualify rows without
 * seeing them.
 */
export function menuSelection(
  selected: readonly string[],
  clicked: string,
  shownIds: readonly string[],
): string[] {
  if (!selected.includes(clicked)) return [clicked];
  const shown = new Set(shownIds);
  return selected.filter((id) => shown.has(id));
}
