import { ValueStore } from '../../domain/stores/storeProtocol';

const KEY = 'tvk.failedBibs.v1';

/** Typed bibs that were not stored, each with its time: the only place where that time still stands. */
export const failedBibs = new ValueStore<readonly string[]>('FailedBibs', readKept());
failedBibs.subscribe(() => localStorage.setItem(KEY, JSON.stringify(failedBibs.getSnapshot())));

/** They outlast the restart that a stopped backend needs. */
function readKept(): string[] {
  try {
    const kept: unknown = JSON.parse(localStorage.getItem(KEY) ?? '[]');
    return Array.isArray(kept) ? kept.map(String) : [];
  } catch {
    return [];
  }
}
