export interface SelectionKeys {
  /** Ctrl or Cmd: adds or removes a single row. */
  toggle: boolean;
  /** Shift: adds all rows between the last selected row and this one. */
  range: boolean;
}

/**
 * Returns the selection after a click on a row. A plain click selects only this row, or deselects it if it was
 * selected. With Ctrl or Shift, rows on other pages stay selected.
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
 * Returns the rows that a row menu applies to. If the clicked row is selected, these are all selected rows on screen.
 * Otherwise it is only the clicked row. Operators can therefore never delete or disqualify rows that they do not see.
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
