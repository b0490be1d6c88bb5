import { useRef, useState } from 'react';
import { labelKey } from '../../domain/formats/nameCase';
import { useTabValue } from '../../tabs/useTabValue';
import { showInfoToast } from '../../ui/toasts/toasts';

export interface EditableRow {
  /** Never sent. */
  __stableId: string;
  /** It has its key, but the backend has not taken it: the next edit tries again. */
  isRefused?: boolean;
}

/** Each request answers whether it was done; else the operator has been told why. */
interface EditableList<Row> {
  tabId: string;
  stored: readonly Row[];
  /** The field that names a row: unique, set once, and never changed. */
  keyField: keyof Row;
  /** Fields that hold a whole number or nothing: any other text is refused, so that it cannot become a zero. */
  wholeNumbers: readonly (keyof Row)[];
  /** An edited row as it is kept. */
  normalize: (row: Row) => Row;
  onKeyInUse: (key: string) => void;
  create: (row: Row, key: string) => Promise<boolean>;
  save: (row: Row, key: string) => Promise<boolean>;
  /** Null: all. */
  remove: (keys: string[] | null) => Promise<boolean>;
}

const isWholeNumber = (value: unknown) => value == null || Number.isInteger(Number(value));

export const randomCode = (): string => Math.random().toString(36).slice(2, 11).padEnd(9, '0');

/** The rows of a grid that sends each edit at once. From the first edit on they are the tab's own, blank rows too. */
export function useEditableRows<Row extends EditableRow>(list: EditableList<Row>) {
  const { tabId, stored, keyField } = list;
  const [own, updateOwn, readOwn] = useTabValue<readonly Row[] | null>(tabId, 'rows', null);
  const [underWay, setUnderWay] = useState(0);
  const requests = useRef(new Set<Promise<boolean>>());
  /** Edited rows as the backend has them, by id. */
  const taken = useRef(new Map<string, Row>());
  const rows = own ?? stored;

  const keyOf = (row: Row) => String(row[keyField] ?? '');
  const update = (change: (rows: readonly Row[]) => readonly Row[]) =>
    updateOwn((present) => change(present ?? stored));
  const change = (id: string, next: (row: Row) => Row) =>
    update((present) => present.map((row) => (row.__stableId === id ? next(row) : row)));

  async function whileBusy(request: Promise<boolean>): Promise<boolean> {
    setUnderWay((count) => count + 1);
    requests.current.add(request);
    return request.finally(() => {
      requests.current.delete(request);
      setUnderWay((count) => count - 1);
    });
  }

  /** A new row that is refused stays as it was typed; a stored one shows again what is stored. */
  async function commit({ __stableId: id }: Row, changes: Partial<Row>): Promise<void> {
    const wrong = list.wholeNumbers.map((field) => changes[field]).find((value) => !isWholeNumber(value));
    if (wrong !== undefined)
      return showInfoToast('"{{value}}" is not a whole number. The old value stays.', { value: wrong });
    // Who types fast has edited the next cell before the grid shows the last one.
    const present = readOwn() ?? stored;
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
    if (!isNew && !taken.current.has(id)) taken.current.set(id, before);
    if (await whileBusy((isNew ? list.create : list.save)(edited, key))) taken.current.set(id, next);
    else if (isNew) change(id, (row) => ({ ...row, isRefused: true }));
    // Where another edit has followed, its own answer decides.
    else change(id, (row) => (row === next ? taken.current.get(id)! : row));
  }

  /** Without ids, all. The rows go at once; those that the backend keeps come back. */
  async function remove(ids?: readonly string[]): Promise<void> {
    const going = rows.filter((row) => !ids || ids.includes(row.__stableId));
    const known = going.filter((row) => keyOf(row) && !row.isRefused);
    update((present) => present.filter((row) => !going.includes(row)));
    if (ids && known.length === 0) return;

    if (!(await whileBusy(list.remove(ids ? known.map(keyOf) : null)))) {
      const place = (row: Row) => rows.findIndex(({ __stableId }) => __stableId === row.__stableId);
      update((present) => [...present, ...known].sort((a, b) => place(a) - place(b)));
    }
  }

  return {
    rows,
    isBusy: underWay > 0,
    /** Waits for all that is on its way to the backend; answers whether it took everything. */
    settled: async () => (await Promise.all(requests.current)).every(Boolean),
    hasRowWithoutKey: rows.some((row) => !keyOf(row)),
    addBlank: (blank: Omit<Row, '__stableId'>) =>
      update((present) => [{ ...blank, __stableId: `id_${randomCode()}` } as Row, ...present]),
    commit: (row: Row, changes: Partial<Row>) => void commit(row, changes),
    remove: (ids?: readonly string[]) => void remove(ids),
    /** The rows become these, once the request that brings them to the backend has ended. */
    replaceAfter: (request: Promise<boolean>, next: readonly Row[]) =>
      whileBusy(request).then((isDone) => update(() => next.map((row) => ({ ...row, isRefused: !isDone })))),
  };
}
