import type { ChipReading, ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { StoredDevice } from '../storage/records';

/** One piece of a reader's traffic. With neither a reading nor a status it was not understood. */
export interface TrafficUnit {
  /** As the Device Spy shows it. */
  text: string;
  reading?: ChipReading | null;
  status?: ReaderStatus | null;
  /** Somebody was read, but his chip or the time cannot be. */
  isLostReading?: boolean;
}

/** Cuts what comes over one connection into units. */
export interface Decoder {
  /** Each is read when it is asked for, so that a packet full of lines can be taken in turns. */
  take(packet: Buffer): Iterable<TrafficUnit>;
  /** What was left when the connection ended. */
  end(): TrafficUnit[];
}

/** How a kind of reader speaks over TCP. A maker's protocol implements this and is chosen in `readers.ts`. */
export interface ReaderProtocol {
  name: string;
  createDecoder(): Decoder;
  /** The bytes for one of the page's commands, such as "START" or "REWIND;start;end", to the reader of a device. */
  encode(command: string, device: StoredDevice): Buffer;
}
