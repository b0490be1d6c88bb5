/*
 * Decodes the latest raw payload and reports whether that work is still going on. The state
 * records which source it belongs to, so a difference from the current source means that decoding
 * is pending.
 */
import { useEffect, useState } from 'react';
import type { ScreensSnapshotPayload } from '../../domain/results/screensSnapshot';
import { decodeScreensSnapshot } from './decodeScreensSnapshot';

interface Decoded {
  source: string | null;
  payload?: ScreensSnapshotPayload | null;
  hasFailed?: boolean;
}

const NOT_DECODED: Decoded = { source: null };

/** Keeps the last payload while the next one is being unpacked. Otherwise, every snapshot would reset the kiosks. */
export function useScreensSnapshotPayload(source: string | null) {
  const [decoded, setDecoded] = useState(NOT_DECODED);
  useEffect(() => {
    // Clears the old payload, so a page that was locked again keeps no data.
    if (source === null) return setDecoded(NOT_DECODED);
    let isCurrent = true;
    // A slow result for an older source is ignored. A failure also drops the previous payload.
    decodeScreensSnapshot(source).then(
      (payload) => isCurrent && setDecoded({ source, payload: payload as ScreensSnapshotPayload | null }),
      () => isCurrent && setDecoded({ source, hasFailed: true }),
    );
    return () => void (isCurrent = false);
  }, [source]);
  return { payload: decoded.payload, hasFailed: decoded.hasFailed, isDecoding: decoded.source !== source };
}
