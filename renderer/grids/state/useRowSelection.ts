/*
 * Translates mouse and keyboard events on a grid into selection changes, row callbacks and a
 * context menu. The handlers find the row id from the event target, so one set of them on a common
 * ancestor serves all rows. The selection itself belongs to the parent: it arrives as selectedIds,
 * and changes are only reported through onSelectionChange. The hook keeps just the open menu and
 * the anchor row for range selection.
 */
import { useEffect, useRef, useState, type KeyboardEvent, type MouseEvent, type RefObject } from 'react';
import type { DataGridProps } from '../dataGridProps';
import { rowIdAt } from '../library/libraryIds';
import type { ContextMenuOption } from '../panels/contextMenuOptions';
import { GroupHeader } from '../rows/groupRows';
import { menuSelection, selectRow } from '../rows/selectionModel';

const noIds: readonly string[] = [];
const noOptions: readonly ContextMenuOption[] = [];

interface OpenRowMenu {
  anchorPosition: { top: number; left: number };
  options: readonly ContextMenuOption[];
}

export function useRowSelection<Row extends object>(
  props: DataGridProps<Row>,
  shown: readonly object[],
  rootRef: RefObject<HTMLElement | null>,
) {
  const { getRowId, selectedIds = noIds, onSelectionChange, rowMenu, onRowClick, onRowOpen } = props;
  const [menu, setMenu] = useState<OpenRowMenu | null>(null);
  const anchor = useRef<string | null>(null);
  const selectable = onSelectionChange !== undefined;

  // Finds shown rows only. Group headers are skipped before getRowId is called, because they are
  // not rows of the caller's type.
  const rowOf = (id: string) =>
    shown.find((row): row is Row => !(row instanceof GroupHeader) && getRowId(row as Row) === id);

  useEffect(() => {
    if (!selectable || selectedIds.length === 0) return;
    const clearOutside = (event: PointerEvent) => {
      const target = event.target as Element;
      // Only the main button clears the selection. Popovers are exempt because MUI renders them
      // outside the grid's element, so choosing a menu option would otherwise count as a click
      // outside.
      if (event.button !== 0 || rootRef.current?.contains(target) || target.closest('.MuiPopover-root'))
        return;
      onSelectionChange([]);
      setMenu(null);
    };
    document.addEventListener('pointerdown', clearOutside);
    return () => document.removeEventListener('pointerdown', clearOutside);
  }, [selectable, selectedIds, onSelectionChange, rootRef]);

  const shownIds = () => shown.flatMap((row) => (row instanceof GroupHeader ? [] : [getRowId(row as Row)]));

  const select = (id: string, keys: { toggle: boolean; range: boolean }) => {
    onSelectionChange?.(selectRow(selectedIds, id, keys, shownIds(), anchor.current));
    // A range selection leaves the anchor where it was. After a click on row A, Shift-clicks on D
    // and then on B both pass A as the anchor.
    if (!keys.range) anchor.current = id;
  };

  const openMenu = (id: string, position: { top: number; left: number }) => {
    const row = rowOf(id);
    if (!row || !rowMenu) return;
    const selection = menuSelection(selectedIds, id, shownIds());
    // Reports the selection only if it differs in length or the row was not part of it, which
    // spares the parent a needless update.
    if (selection.length !== selectedIds.length || !selectedIds.includes(id)) onSelectionChange?.(selection);
    // The menu options get the new selection directly, since selectedIds still holds the old one
    // until the parent renders again.
    setMenu({ anchorPosition: position, options: rowMenu({ selection, row }) });
  };

  const events = {
    onClick: (event: MouseEvent<HTMLElement>) => {
      const id = clickedRow(event);
      const row = rowOf(id ?? '');
      if (!id || !row) return;
      onRowClick?.(row);
      if (selectable) select(id, { toggle: event.ctrlKey || event.metaKey, range: event.shiftKey });
    },
    onDoubleClick: (event: MouseEvent<HTMLElement>) => {
      const row = rowOf(clickedRow(event) ?? '');
      if (row) onRowOpen?.(row);
    },
    onContextMenu: (event: MouseEvent<HTMLElement>) => {
      // Does not check for controls, unlike a click, so the menu also opens over a button or link
      // in a cell. Without a row or a rowMenu, the browser's own menu is left alone.
      const id = rowIdAt(event.target);
      if (!id || !rowMenu) return;
      event.preventDefault();
      // The menu key of the keyboard sends this event without a position. The menu then opens at the focused cell.
      const byKey = event.clientX === 0 && event.clientY === 0;
      const cell = (event.target as Element).getBoundingClientRect();
      const { left, top } = byKey ? { left: cell.left, top: cell.bottom } : pointer(event);
      openMenu(id, { left: left + 2, top: top - 6 });
    },
    onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
      const id = rowIdAt(event.target);
      if (!id || !rowOf(id) || isControl(event.target)) return;
      if (event.key === ' ' && selectable) {
        // Space would otherwise scroll the page.
        event.preventDefault();
        select(id, { toggle: true, range: event.shiftKey });
      }
      // In an editable cell, Enter does not open the row.
      if (event.key === 'Enter' && onRowOpen && !isEditable(event.target)) {
        const row = rowOf(id);
        if (row) onRowOpen(row);
      }
      if (event.key === 'a' && (event.ctrlKey || event.metaKey) && selectable) {
        event.preventDefault();
        // Adds the shown rows to the selection. Ids that are selected but not shown stay in it,
        // and the set removes duplicates.
        onSelectionChange?.([...new Set([...selectedIds, ...shownIds()])]);
      }
    },
  };

  return {
    events,
    menu: {
      open: menu !== null,
      anchorPosition: menu?.anchorPosition,
      options: menu?.options ?? noOptions,
      onClose: () => setMenu(null),
    },
  };
}

function pointer({ clientX, clientY }: MouseEvent) {
  return { left: clientX, top: clientY };
}

function clickedRow(event: MouseEvent): string | null {
  return isControl(event.target) ? null : rowIdAt(event.target);
}

/** Controls inside a cell, such as buttons, handle clicks and keys themselves. */
function isControl(target: EventTarget): boolean {
  // Looks upwards from the target, so that a click on an icon inside a button also counts as a
  // click on the button.
  return (
    (target as Element).closest('button, a, input, textarea, [role=button], .ag-cell-inline-editing') !== null
  );
}

function isEditable(target: EventTarget): boolean {
  return (target as Element).closest('.tvk-cell-editable') !== null;
}
