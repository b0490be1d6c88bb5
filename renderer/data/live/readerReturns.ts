import { ValueStore } from '../../domain/stores/storeProtocol';

/** A reader that stood still from `time` to `until`, and reads again. */
interface ReaderReturn {
  name: string;
  time: string;
  until: string;
}

/** Until the operator has read them. */
export const readerReturns = new ValueStore<readonly ReaderReturn[]>('ReaderReturns', []);
