/*
 * Holds what the camera views of an event share: the camera inventory, which camera is being
 * watched, and a session for each camera that has been opened. Three contexts carry this, so that
 * a component can follow one part without rendering for changes to the others. Calls to `watch`
 * from a card, the dock or a passing all end in the same state change, which opens the dock on
 * that camera.
 */
import { createContext, useContext, useMemo, useState, type ReactNode } from 'react';
import { PassingVideosContext, type PassingVideos } from '../../participants/actions/passingVideos';
import { useFilmedCheckpoints } from './inventory/useFilmedCheckpoints';
import { useVistrelCameras, type VistrelCameraInventory } from './inventory/useVistrelCameras';
import type { CameraSession, FootageMoment } from './panel/cameraPanelModel';
import { vistrelClient, type VistrelClient } from './service/vistrelClient';

export type RaceVideosDockMode = 'open' | 'minimized' | 'closed';

/**
 * An empty `cameraId` means that no camera has been chosen yet. Minimizing or closing keeps the
 * choice.
 */
interface Watched {
  cameraId: string;
  mode: RaceVideosDockMode;
  /** Changes each time the operator opens the video of a passing, so that the panel is mounted again. */
  visit: number;
}

interface RaceVideosWatchState extends Watched {
  eventToken: string;
  source: VistrelClient;
  /** If `moment` is omitted, playback continues where it last stopped. */
  watch: (cameraId: string, moment?: FootageMoment) => void;
  setMode: (mode: RaceVideosDockMode) => void;
  sessionFor: (cameraId: string) => CameraSession;
}

const EventCameraInventoryContext = createContext<VistrelCameraInventory | null>(null);
const RaceVideosContext = createContext<RaceVideosWatchState | null>(null);

export function useEventCameraInventory(): VistrelCameraInventory {
  const inventory = useContext(EventCameraInventoryContext);
  if (!inventory) throw new Error('Event camera inventory requires RaceVideosProvider');
  return inventory;
}

export function useRaceVideos(): RaceVideosWatchState {
  const videos = useContext(RaceVideosContext);
  if (!videos) throw new Error('Race Videos requires RaceVideosProvider');
  return videos;
}

interface RaceVideosProviderProps {
  eventToken: string;
  source?: VistrelClient;
  children: ReactNode;
}

/** Each event needs its own provider. */
export function RaceVideosProvider({
  eventToken,
  source = vistrelClient,
  children,
}: RaceVideosProviderProps) {
  const inventory = useVistrelCameras(eventToken, source);
  const [watched, setWatched] = useState<Watched>({ cameraId: '', mode: 'closed', visit: 0 });
  // Created once per mount, so the sessions and the identity of the functions survive each render.
  // They would also survive a change of `eventToken`, which is why another event needs another
  // provider.
  const [actions] = useState(() => createActions(setWatched));
  const videos = useMemo(
    () => ({ ...watched, ...actions, eventToken, source }),
    [watched, actions, eventToken, source],
  );

  const checkpointsOf = useFilmedCheckpoints(eventToken, inventory.cameras, source);
  // Compared as a string, so that the grids of passings are rendered again only after a change.
  const places = JSON.stringify(
    inventory.cameras.map((camera) => ({
      id: camera.id,
      name: camera.name,
      checkpointTokens: checkpointsOf(camera),
    })),
  );
  // Parsing inside the memo gives the cameras a new identity only when the string differs, even if
  // the inventory delivers new but equal objects.
  const passingVideos = useMemo(
    () => ({ cameras: JSON.parse(places) as PassingVideos['cameras'], watch: actions.watch }),
    [places, actions],
  );

  return (
    <EventCameraInventoryContext value={inventory}>
      <RaceVideosContext value={videos}>
        <PassingVideosContext value={passingVideos}>{children}</PassingVideosContext>
      </RaceVideosContext>
    </EventCameraInventoryContext>
  );
}

/**
 * The sessions live in a plain map outside React state, so changing one doesn't render anything by
 * itself.
 */
function createActions(change: (next: (watched: Watched) => Watched) => void) {
  const sessions = new Map<string, CameraSession>();

  function sessionFor(cameraId: string): CameraSession {
    // Callers get the same mutable object for a camera each time, so what is stored in it is still
    // there when the panel is mounted again.
    if (!sessions.has(cameraId)) sessions.set(cameraId, { snapshots: {} });
    return sessions.get(cameraId)!;
  }

  function watch(cameraId: string, moment?: FootageMoment): void {
    const session = sessionFor(cameraId);
    // Moments are compared by identity. Starting at visit 0, `watch('a', m)` gives 1, `watch('a')`
    // clears the moment and gives 2, and another `watch('a')` stays at 2, so the panel is not
    // mounted again.
    const isNewVisit = session.moment !== moment;
    session.moment = moment;
    change(({ visit }) => ({ cameraId, mode: 'open', visit: isNewVisit ? visit + 1 : visit }));
  }

  const setMode = (mode: RaceVideosDockMode) => change((watched) => ({ ...watched, mode }));
  return { sessionFor, watch, setMode };
}
