import { ValueStore } from '../../domain/stores/storeProtocol';

const KEY = 'tvk.failedBibs.v1';

interface FailedBib {
  /** Missing in entries from older versions of TVK. */
  event_token?: string;
  text: string;
}

/** Bibs that could not be saved, with their times. This list is the only record of these times. */
export const failedBibs = new ValueStore<readonly FailedBib[]>('FailedBibs', readKept());
failedBibs.subscribe(() => localStorage.setItem(KEY, JSON.stringify(failedBibs.getSnapshot())));

/** The list must survive a restart, because the operator has to restart TVK if the backend has stopped. */
function readKept(): FailedBib[] {
  try {
    const kept = JSON.parse(localStorage.getItem(KEY) ?? '[]') as (FailedBib | string)[];
    return kept.map((each) => (typeof each === 'string' ? { text: each } : each));
  } catch {
    return [];
  }
}
