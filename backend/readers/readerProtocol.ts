import type { ChipReading, ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { StoredDevice } from '../storage/records';

/** One piece of a reader's traffic. A unit with neither a reading nor a status was not understood. */
export interface TrafficUnit {
  /** The text that the Device Spy shows. */
  text: string;
  reading?: ChipReading | null;
  status?: ReaderStatus | null;
  /** Whether a chip was read, but its number or the time is unreadable. */
  isLostReading?: boolean;
}

/** Splits the data of one connection into units. */
export interface Decoder {
  /** Decodes each unit only when the caller requests it, so that other work can run while a large packet is decoded. */
  take(packet: Buffer): Iterable<TrafficUnit>;
  /** Called when the connection has ended. Returns the units in the remaining data. */
  end(): TrafficUnit[];
}

/**
 * How readers of one kind communicate over TCP. To support a manufacturer's protocol, implement this interface and
 * select it in `readers.ts`.
 */
export interface ReaderProtocol {
  name: string;
  createDecoder(): Decoder;
  /** Encodes one of the page's commands, such as "START" or "REWIND;start;end". */
  encode(command: string, device: StoredDevice): Buffer;
}
