import { ValueStore } from '../../domain/stores/storeProtocol';

const KEY = 'tvk.failedBibs.v1';

interface FailedBib {
  /** Missing in entries of older versions. */
  event_token?: string;
  text: string;
}

/** Bibs that were typed but not stored, with their times. These times exist nowhere else. */
export const failedBibs = new ValueStore<readonly FailedBib[]>('FailedBibs', readKept());
failedBibs.subscribe(() => localStorage.setItem(KEY, JSON.stringify(failedBibs.getSnapshot())));

/** The list is kept across restarts, because a stopped backend requires one. */
function readKept(): FailedBib[] {
  try {
    const kept = JSON.parse(localStorage.getItem(KEY) ?? '[]') as (FailedBib | string)[];
    return kept.map((each) => (typeof each === 'string' ? { text: each } : each));
  } catch {
    return [];
  }
}
