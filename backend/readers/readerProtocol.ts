import type { ChipReading, ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { StoredDevice } from '../storage/records';

/** One piece of a reader's traffic. It was not understood if it has neither a reading nor a status. */
export interface TrafficUnit {
  /** The text for the Device Spy. */
  text: string;
  reading?: ChipReading | null;
  status?: ReaderStatus | null;
  /** A chip was read, but its number or the time is unreadable. */
  isLostReading?: boolean;
}

/** Splits the data of one connection into units. */
export interface Decoder {
  /** Decodes each unit only when it is requested, so that a large packet can be handled in turns. */
  take(packet: Buffer): Iterable<TrafficUnit>;
  /** Returns what is left when the connection has ended. */
  end(): TrafficUnit[];
}

/**
 * How one kind of reader communicates over TCP. To support a manufacturer's protocol, implement this interface and
 * select it in `readers.ts`.
 */
export interface ReaderProtocol {
  name: string;
  createDecoder(): Decoder;
  /** Encodes one of the page's commands, such as "START" or "REWIND;start;end". */
  encode(command: string, device: StoredDevice): Buffer;
}
