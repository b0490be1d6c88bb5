import { ValueStore } from '../../domain/stores/storeProtocol';

const KEY = 'tvk.failedBibs.v1';

interface FailedBib {
  /** Older versions kept the text alone. */
  event_token?: string;
  text: string;
}

/** Typed bibs that were not stored, each with its time: the only place where that time still stands. */
export const failedBibs = new ValueStore<readonly FailedBib[]>('FailedBibs', readKept());
failedBibs.subscribe(() => localStorage.setItem(KEY, JSON.stringify(failedBibs.getSnapshot())));

/** They outlast the restart that a stopped backend needs. */
function readKept(): FailedBib[] {
  try {
    const kept = JSON.parse(localStorage.getItem(KEY) ?? '[]') as (FailedBib | string)[];
    return kept.map((each) => (typeof each === 'string' ? { text: each } : each));
  } catch {
    return [];
  }
}
