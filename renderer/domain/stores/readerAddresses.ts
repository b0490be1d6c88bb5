import { ValueStore } from './storeProtocol';

/** By their tokens. */
export type ReaderAddresses = Readonly<Record<string, string>>;

/** Of the open event's readers whose names do not tell them apart. */
export const readerAddresses = new ValueStore<ReaderAddresses>('ReaderAddresses', {});
