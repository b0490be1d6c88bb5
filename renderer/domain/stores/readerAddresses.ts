import { ValueStore } from './storeProtocol';

export type ReaderAddresses = Readonly<Record<string, string>>;

/** The addresses of the open event's readers that have the same name as another reader. */
export const readerAddresses = new ValueStore<ReaderAddresses>('ReaderAddresses', {});
