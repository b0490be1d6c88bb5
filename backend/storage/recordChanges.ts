import { isRecord } from '../../renderer/domain/formats/isRecord';

type Fields = Record<string, unknown>;

/** A missing field is the same as null. */
export function isSameValue(a: unknown, b: unknown): boolean {
  if ((a ?? null) === (b ?? null)) return true;
  if (Array.isArray(a) && Array.isArray(b)) {
    return a.length === b.length && a.every((item, index) => isSameValue(item, b[index]));
  }
  return isRecord(a) && isRecord(b) && changedFields(a, b).length === 0;
}

/** In the order of the new record. */
export function changedFields(old: object, next: object): string[] {
  const before = old as Fields;
  const after = next as Fields;
  const names = new Set([...Object.keys(after), ...Object.keys(before)]);
  return [...names].filter((name) => !isSameValue(before[name], after[name]));
}

/** A field that was not sent stays, and null clears a field. Nested records are merged in the same way. */
export function withFields<Stored extends object>(old: Stored, sent: object): Stored {
  const next: Fields = { ...(old as Fields) };
  for (const [name, value] of Object.entries(sent)) {
    if (value === undefined) continue;
    const before = next[name];
    next[name] = isRecord(before) && isRecord(value) ? withFields(before, value) : value;
  }
  return next as Stored;
}
