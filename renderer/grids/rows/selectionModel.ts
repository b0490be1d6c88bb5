export interface SelectionKeys {
  /** Ctrl or Cmd: adds or removes one row. */
  toggle: boolean;
  /** Shift: takes every row between the last one chosen and this one. */
  range: boolean;
}

/**
 * The selection after a click on a row. A plain click chooses the row alone, or gives it up when it was
 * chosen; with a key held, rows of other pages stay chosen.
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
 * What a row menu acts on: the rows chosen together with this one, else the row alone. Nobody deletes or disqualifies
 * what a search or another page hides.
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
