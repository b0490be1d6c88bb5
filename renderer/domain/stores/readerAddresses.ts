import { ValueStore } from './storeProtocol';

/** By device token. */
export type ReaderAddresses = Readonly<Record<string, string>>;

/** The addresses of the open event's readers that share their name with another reader. */
export const readerAddresses = new ValueStore<ReaderAddresses>('ReaderAddresses', {});
