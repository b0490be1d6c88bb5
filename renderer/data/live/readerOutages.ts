import { ValueStore } from '../../domain/stores/storeProtocol';

/** A past period in which a reader was not reading, or was reading for another event. */
interface ReaderOutage {
  event_token: string;
  device_token: string;
  time: string;
  until: string;
}

export const readerOutages = new ValueStore<readonly ReaderOutage[]>('ReaderReturns', []);
