export interface SelectionKeys {
  /** Ctrl or Cmd: the click adds or removes a single row. */
  toggle: boolean;
  /** Shift: the click adds all rows between the last selected row and the clicked row. */
  range: boolean;
}

/**
 * A plain click selects only the clicked row, or deselects it if it was selected. A click with Ctrl or Shift keeps the
 * selected rows of other pages.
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
 * Returns the selected rows on screen, or only the clicked row if it is not selected.
 *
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
