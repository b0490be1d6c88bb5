import { ValueStore } from '../../domain/stores/storeProtocol';

/** Typed bibs that were not stored, each with its time: the only place where that time still stands. */
export const failedBibs = new ValueStore<readonly string[]>('FailedBibs', []);
