/*
 * Reduces a change to the keys of the records it touched, grouped by kind, and folds later changes
 * into earlier ones. Put and removed records share one set, so a key alone doesn't tell which of
 * the two happened.
 */
import { VALUES } from '../storage/eventReader';
import type { EventStore } from '../storage/eventStore';
import type { EventChanges } from '../storage/records';
import { keyOf, type RecordKind } from '../storage/records';

/** The keys of an event's changed records. The records themselves are read from the database. */
export interface ChangedRecords {
  revision: number;
  hasSettings: boolean;
  keys: Map<string, Set<string>>;
  /** Whether the result of the next query has to include these changes. */
  isUrgent: boolean;
}

export function changedRecords({ revision }: EventStore, changes: EventChanges): ChangedRecords {
  const { event, put = {}, remove = {}, values = {}, mayWait } = changes;
  // This entry exists even if no value changed, while kinds without records get none.
  const keys = new Map([[VALUES, new Set(Object.keys(values))]]);
  for (const kind of Object.keys({ ...put, ...remove }) as RecordKind[]) {
    const known = new Set(remove[kind]);
    for (const record of put[kind] ?? []) known.add(keyOf(kind, record));
    if (known.size > 0) keys.set(kind, known);
  }
  return { revision, hasSettings: event !== undefined, keys, isUrgent: !mayWait };
}

/**
 * Alters and returns `earlier`, or hands back `later` itself if there is none. Merge in the order
 * of the changes, as the last revision wins.
 */
export function mergeChanges(
  earlier: ChangedRecords | null | undefined,
  later: ChangedRecords,
): ChangedRecords {
  if (!earlier) return later;
  for (const [kind, tokens] of later.keys) {
    const known = earlier.keys.get(kind);
    if (known) for (const token of tokens) known.add(token);
    else earlier.keys.set(kind, tokens);
  }
  earlier.revision = later.revision;
  earlier.hasSettings ||= later.hasSettings;
  earlier.isUrgent ||= later.isUrgent;
  return earlier;
}
