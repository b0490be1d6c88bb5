import { useRef, useState } from 'react';
import { labelKey } from '../../domain/formats/nameCase';
import { useTabValue } from '../../tabs/useTabValue';
import { showInfoToast } from '../../ui/toasts/toasts';

export interface EditableRow {
  /** Identifies the row in the grid. Never sent to the backend. */
  __stableId: string;
  /** The backend refused to create this row. The next edit tries to create it again. */
  isRefused?: boolean;
}

/** Each request returns whether it succeeded. It also notifies the operator of a failure. */
interface EditableList<Row> {
  tabId: string;
  stored: readonly Row[];
  /** Identifies a row in the backend. Unique, and cannot be changed once it is set. */
  keyField: keyof Row;
  /**
   * Fields that must be empty or contain a whole number. Any other input would be stored as zero, so it is rejected.
   */
  wholeNumbers: readonly (keyof Row)[];
  normalize: (row: Row) => Row;
  onKeyInUse: (key: string) => void;
  create: (row: Row, key: string) => Promise<boolean>;
  save: (row: Row, key: string) => Promise<boolean>;
  /** Null removes all rows. */
  remove: (keys: string[] | null) => Promise<boolean>;
}

const isWholeNumber = (value: unknown) => value == null || Number.isInteger(Number(value));

export const randomCode = (): string => Math.random().toString(36).slice(2, 11).padEnd(9, '0');

/** Sends each edit immediately. After the first edit, the tab shows its own copy of the rows. */
export function useEditableRows<Row extends EditableRow>(list: EditableList<Row>) {
  const { tabId, stored, keyField } = list;
  const [editedRows, updateRows, readRows] = useTabValue<readonly Row[] | null>(tabId, 'rows', null);
  const [pendingCount, setPendingCount] = useState(0);
  const requests = useRef(new Set<Promise<boolean>>());
  const storedRows = useRef(new Map<string, Row>());
  const rows = editedRows ?? stored;

  const keyOf = (row: Row) => String(row[keyField] ?? '');
  const update = (change: (rows: readonly Row[]) => readonly Row[]) =>
    updateRows((present) => change(present ?? stored));
  const change = (id: string, next: (row: Row) => Row) =>
    update((present) => present.map((row) => (row.__stableId === id ? next(row) : row)));

  async function trackRequest(request: Promise<boolean>): Promise<boolean> {
    setPendingCount((count) => count + 1);
    requests.current.add(request);
    return request.finally(() => {
      requests.current.delete(request);
      setPendingCount((count) => count - 1);
    });
  }

  /**
   * If the backend refuses the edit, a new row keeps the typed values, but an existing row returns to its stored
   * values.
   */
  async function commit({ __stableId: id }: Row, changes: Partial<Row>): Promise<void> {
    const invalid = list.wholeNumbers.map((field) => changes[field]).find((value) => !isWholeNumber(value));
    if (invalid !== undefined)
      return showInfoToast('"{{value}}" is not a whole number. The old value is kept.', { value: invalid });
    // An operator who types fast can finish an edit before the grid has rendered the previous edit.
    const present = readRows() ?? stored;
    const before = present.find((row) => row.__stableId === id);
    if (!before) return;
    const edited = list.normalize({ ...before, ...changes });
    const key = keyOf(edited);
    const isOther = (row: Row) => row !== before && labelKey(keyOf(row)) === labelKey(key);
    if (key && key !== keyOf(before) && present.some(isOther)) return list.onKeyInUse(key);

    const next = { ...edited, isRefused: false };
    change(id, () => next);
    if (!key) return;
    const isNew = !keyOf(before) || before.isRefused;
    if (!isNew && !storedRows.current.has(id)) storedRows.current.set(id, before);
    if (await trackRequest((isNew ? list.create : list.save)(edited, key))) storedRows.current.set(id, next);
    else if (isNew) change(id, (row) => ({ ...row, isRefused: true }));
    // Restores the stored values only if the row has not been edited again in the meantime.
    else change(id, (row) => (row === next ? storedRows.current.get(id)! : row));
  }

  /** Removes all rows if `ids` is omitted. If the backend refuses, the rows appear again. */
  async function remove(ids?: readonly string[]): Promise<void> {
    const removed = rows.filter((row) => !ids || ids.includes(row.__stableId));
    const known = removed.filter((row) => keyOf(row) && !row.isRefused);
    update((present) => present.filter((row) => !removed.includes(row)));
    if (ids && known.length === 0) return;

    if (!(await trackRequest(list.remove(ids ? known.map(keyOf) : null)))) {
      const place = (row: Row) => rows.findIndex(({ __stableId }) => __stableId === row.__stableId);
      update((present) => [...present, ...known].sort((a, b) => place(a) - place(b)));
    }
  }

  return {
    rows,
    isBusy: pendingCount > 0,
    settled: async () => (await Promise.all(requests.current)).every(Boolean),
    hasRowWithoutKey: rows.some((row) => !keyOf(row)),
    addBlank: (blank: Omit<Row, '__stableId'>) =>
      update((present) => [{ ...blank, __stableId: `id_${randomCode()}` } as Row, ...present]),
    commit: (row: Row, changes: Partial<Row>) => void commit(row, changes),
    remove: (ids?: readonly string[]) => void remove(ids),
    replaceAfter: (request: Promise<boolean>, next: readonly Row[]) =>
      trackRequest(request).then((isDone) =>
        update(() => next.map((row) => ({ ...row, isRefused: !isDone }))),
      ),
  };
}
