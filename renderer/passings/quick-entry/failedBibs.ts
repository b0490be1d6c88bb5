import { ValueStore } from '../../domain/stores/storeProtocol';

const KEY = 'tvk.failedBibs.v1';

interface FailedBib {
  /** Missing in entries that an older version stored. */
  event_token?: string;
  text: string;
}

/** Typed bibs that could not be stored, with their times. The times are not recorded anywhere else. */
export const failedBibs = new ValueStore<readonly FailedBib[]>('FailedBibs', readKept());
failedBibs.subscribe(() => localStorage.setItem(KEY, JSON.stringify(failedBibs.getSnapshot())));

/** The operator must restart TVK if the backend has stopped, so the list survives a restart. */
function readKept(): FailedBib[] {
  try {
    const kept = JSON.parse(localStorage.getItem(KEY) ?? '[]') as (FailedBib | string)[];
    return kept.map((each) => (typeof each === 'string' ? { text: each } : each));
  } catch {
    return [];
  }
}
