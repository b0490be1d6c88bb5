import { ValueStore } from '../../domain/stores/storeProtocol';

/** A reader that stood still from `time` to `until`, or read for another event, and is back. */
interface ReaderReturn {
  event_token: string;
  device_token: string;
  time: string;
  until: string;
}

/** Until the operator has read them. */
export const readerReturns = new ValueStore<readonly ReaderReturn[]>('ReaderReturns', []);
