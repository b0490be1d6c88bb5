/*
 * Keeps an event's races, checkpoints, segments, groups, age groups and participant summary in one
 * observable store per event token. New data goes through `setSlice`, which raises the slice's
 * version, while `setLoadingState` changes only the query state, so a reader can tell new data
 * from a mere change of loading. A checkpoint patch also ends in `setSlice` and therefore counts
 * as new data.
 */
import type {
  AgeGroup,
  Checkpoint,
  Group,
  ParticipantsRegistrationSummary,
  Race,
  Segment,
} from '../generated/records';
import { ObservableStore } from './storeProtocol';

export type EventData = {
  races: readonly Race[];
  checkpoints: readonly Checkpoint[];
  segments: readonly Segment[];
  participantSummary: ParticipantsRegistrationSummary | null;
  groups: readonly Group[];
  ageGroups: readonly AgeGroup[];
};

/** Each slice has a version, which increases with every write, and the state of its query. */
type SliceState<Slice extends string> = { [Name in Slice as `${Name}Version`]: number } & {
  [Name in Slice as `${Name}Loading`]: boolean;
} & { [Name in Slice as `${Name}Error`]: Error | null };

export type EventDataSnapshot = EventData & SliceState<keyof EventData>;

const EMPTY_DATA: EventData = {
  races: [],
  checkpoints: [],
  segments: [],
  participantSummary: null,
  groups: [],
  ageGroups: [],
};

/**
 * The keys of `EMPTY_DATA` define the slices: `races` also gets `racesVersion` 0, `racesLoading`
 * false and `racesError` null.
 */
function emptySnapshot(): EventDataSnapshot {
  const states = Object.keys(EMPTY_DATA).map((slice) => ({
    [`${slice}Version`]: 0,
    [`${slice}Loading`]: false,
    [`${slice}Error`]: null,
  }));
  return Object.assign({ ...EMPTY_DATA }, ...states) as EventDataSnapshot;
}

/** Loaded once for all screens. */
export class EventDataStore extends ObservableStore<EventDataSnapshot> {
  constructor() {
    super('EventDataStore', emptySnapshot());
  }

  setSlice<Slice extends keyof EventData>(slice: Slice, value: EventData[Slice]): void {
    const version = this.getSnapshot()[`${slice}Version`] + 1;
    // The value and its version belong in one write, so that they change together.
    this.write({ [slice]: value, [`${slice}Version`]: version } as Partial<EventDataSnapshot>);
  }

  setLoadingState(slice: keyof EventData, loading: boolean, error: Error | null): void {
    const snapshot = this.getSnapshot();
    // Errors are compared by identity, so a new `Error` with the same message still causes a
    // write.
    if (snapshot[`${slice}Loading`] === loading && snapshot[`${slice}Error`] === error) return;
    this.write({ [`${slice}Loading`]: loading, [`${slice}Error`]: error } as Partial<EventDataSnapshot>);
  }

  patchCheckpoint(checkpointToken: unknown, patch: Partial<Checkpoint> | null | undefined): void {
    const token = tokenText(checkpointToken);
    const { checkpoints } = this.getSnapshot();
    const isPatched = (checkpoint: Checkpoint) => tokenText(checkpoint.checkpoint_token) === token;
    // An empty token would match checkpoints that have none. An unknown token causes no write, so
    // the version stays the same.
    if (!token || !patch || !checkpoints.some(isPatched)) return;

    const patched = checkpoints.map((checkpoint) =>
      isPatched(checkpoint) ? { ...checkpoint, ...patch } : checkpoint,
    );
    this.setSlice('checkpoints', patched);
  }
}

/**
 * Makes numbers and padded text comparable: 7 and ' 7 ' both become '7', and null becomes ''.
 */
function tokenText(token: unknown): string {
  return String(token ?? '').trim();
}

/**
 * Entries are never removed, so later calls with the same token get the same store.
 */
const stores = new Map<string, EventDataStore>();

export function getEventDataStore(eventToken: unknown): EventDataStore {
  const key = eventToken == null ? '__NO_EVENT__' : String(eventToken);
  const store = stores.get(key) ?? new EventDataStore();
  stores.set(key, store);
  return store;
}

/** Shows a checkpoint's new values before the backend has confirmed them. The next response replaces them. */
export function patchEventCheckpoint(
  eventToken: string | null | undefined,
  checkpointToken: string | null | undefined,
  patch: Partial<Checkpoint>,
): void {
  if (eventToken && checkpointToken) getEventDataStore(eventToken).patchCheckpoint(checkpointToken, patch);
}
