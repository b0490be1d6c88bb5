import type { ChipReading, ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { StoredDevice } from '../storage/records';

/** A unit with neither a reading nor a status was not understood. */
export interface TrafficUnit {
  /** Shown in the Device Spy. */
  text: string;
  reading?: ChipReading | null;
  status?: ReaderStatus | null;
  /** Whether a chip was read, but its number or the time is unreadable. */
  isLostReading?: boolean;
}

export interface Decoder {
  /** Decodes each unit only on request, so that other work can run in between. */
  take(packet: Buffer): Iterable<TrafficUnit>;
  /** Called when the connection has ended. Returns the units in the remaining data. */
  end(): TrafficUnit[];
}

/**
 * How readers of one kind communicate over TCP. To support another protocol, implement this interface and select it in
 * `readers.ts`.
 *
 * TVK sends no commands until the decoder has returned a status. If the decoder returns neither a status nor a reading
 * for six seconds, TVK closes the connection.
 */
export interface ReaderProtocol {
  name: string;
  createDecoder(): Decoder;
  /** Encodes a command such as "START" or "REWIND;start;end". */
  encode(command: string, device: StoredDevice): Buffer;
}
