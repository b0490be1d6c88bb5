/*
 * Polls the full camera list, page by page, and publishes it only when the last page has arrived.
 * Each result is stored with the scope it was read for, and a result of another scope counts as
 * not loaded. A failed refresh therefore keeps the old list, while a change of event hides it at
 * once.
 */
import { useCallback, useMemo, useState } from 'react';
import { useCameraPolling } from '../service/useCameraPolling';
import { pagesOf, vistrelClient } from '../service/vistrelClient';
import { uniqueById, type VistrelCamera, type VistrelCameraPage } from '../service/vistrelRecords';

const REFRESH_MS = 15_000;
/**
 * One shared array, so `cameras` keeps its identity while nothing is loaded.
 */
const NO_CAMERAS: VistrelCamera[] = [];

export interface VistrelCameraInventory {
  /** After a failed refresh, the last known cameras. */
  cameras: VistrelCamera[];
  access: VistrelCameraPage['access'];
  error: unknown;
  initialLoading: boolean;
  load: () => void;
}

/**
 * Loads the cameras of an event, or of the company if there is no event. If `scopeKey` changes, the list is cleared.
 */
export function useVistrelCameras(
  eventToken: string | undefined,
  source = vistrelClient,
  scopeKey = eventToken,
): VistrelCameraInventory {
  // The identity of this object marks the scope, so a change of `scopeKey` alone is enough to
  // discard the list.
  const scope = useMemo(() => ({ eventToken, source, scopeKey }), [eventToken, source, scopeKey]);
  const [loaded, setLoaded] = useState<{ scope: object; page: VistrelCameraPage } | null>(null);

  const read = useCallback(async () => {
    let page: VistrelCameraPage = {};
    for await (const next of pagesOf((cursor) => scope.source.list(scope.eventToken, cursor))) {
      // The items add up over the pages, while the other fields, such as `access`, come from the
      // last page.
      page = { ...next, items: uniqueById([...(page.items ?? []), ...(next.items ?? [])]) };
    }
    return () => setLoaded({ scope, page });
  }, [scope]);
  const { load, error } = useCameraPolling(read, REFRESH_MS);

  const page = loaded?.scope === scope ? loaded.page : null;
  return useMemo(
    () => ({
      cameras: page?.items ?? NO_CAMERAS,
      access: page?.access,
      error,
      initialLoading: !page && !error,
      load,
    }),
    [page, error, load],
  );
}
