import { useEffect, useState } from 'react';
import type { ScreensSnapshotPayload } from '../../domain/results/screensSnapshot';
import { decodeScreensSnapshot } from './decodeScreensSnapshot';

interface Decoded {
  source: string | null;
  payload?: ScreensSnapshotPayload | null;
  hasFailed?: boolean;
}

const NOTHING: Decoded = { source: null };

/** The last payload stays in use while the next is unpacked: else a kiosk would start over with every snapshot. */
export function useScreensSnapshotPayload(source: string | null) {
  const [decoded, setDecoded] = useState(NOTHING);
  useEffect(() => {
    if (source === null) return setDecoded(NOTHING);
    let isCurrent = true;
    decodeScreensSnapshot(source).then(
      (payload) => isCurrent && setDecoded({ source, payload: payload as ScreensSnapshotPayload | null }),
      () => isCurrent && setDecoded({ source, hasFailed: true }),
    );
    return () => void (isCurrent = false);
  }, [source]);
  return { payload: decoded.payload, hasFailed: decoded.hasFailed, isDecoding: decoded.source !== source };
}
