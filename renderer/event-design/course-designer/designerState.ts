import { readLocation, type Route, type RoutePoint } from '../../domain/course/route';
import type { Checkpoint, Race } from '../../domain/generated/records';
import { readCourseDraft, snapToCheckpoint, type CourseDraft } from './courseDraft';

/** What the next click on the map completes: moving a route point or placing a checkpoint. */
type Task = { moving: number; placing?: never } | { placing: string; moving?: never };

export interface DesignerState {
  raceToken: string;
  draft: CourseDraft;
  /** Route points can be dragged only in the mode "edit". */
  mode: 'view' | 'edit';
  dirty: boolean;
  /** True after the operator's first action. From then on, the designer does not ask for the event's location. */
  engaged: boolean;
  task: Task | null;
  isPanelOpen: boolean;
  isRaceLocationOpen: boolean;
  /** Whether the map must still be fitted to a new route. */
  fitPending: boolean;
  /**
   * The last click on a handle, with the state before and after it. The click may be the first half of a double-click.
   */
  handleClick?: { index: number; before: DesignerState; after: CourseDraft };
}

/** Every action of the operator is a step. */
export type Step = (state: DesignerState) => DesignerState;

const DRAWN = { sourceType: 'DRAWN', sourceFilename: '' } as const;
const modeOf = (route: Route) => (route.length >= 2 ? 'edit' : 'view');

export function loadCourseDraft(
  race: Race | undefined,
  checkpoints: readonly Checkpoint[],
  fit = false,
): DesignerState {
  const draft = readCourseDraft(race, checkpoints);
  return {
    raceToken: race?.race_token ?? '',
    draft,
    mode: modeOf(draft.routePoints),
    dirty: false,
    engaged: false,
    task: null,
    isPanelOpen: false,
    isRaceLocationOpen: false,
    fitPending: fit && draft.routePoints.length >= 2,
  };
}

export const updateState =
  (changes: Partial<DesignerState>): Step =>
  (state) => ({ ...state, ...changes });

/**
 * Applies the step only if the race is still selected, because a late response must not change another race's draft.
 */
export const forRace =
  (raceToken: string, step: Step): Step =>
  (state) =>
    state.raceToken === raceToken ? step(state) : state;

function edited(
  state: DesignerState,
  draft: Partial<CourseDraft>,
  more?: Partial<DesignerState>,
): DesignerState {
  return { ...state, draft: { ...state.draft, ...draft }, dirty: true, engaged: true, ...more };
}

export const startTask = (task: Task) =>
  updateState({ task, engaged: true, isPanelOpen: false, isRaceLocationOpen: false });

export const moveRoutePoint =
  (index: number, point: RoutePoint): Step =>
  (state) => {
    const { draft, task } = state;
    if (!draft.routePoints[index]) return state;
    const routePoints = draft.routePoints.map((old, each) =>
      each === index ? snapToCheckpoint(point, draft) : old,
    );
    return edited(state, { routePoints }, { task: task?.placing ? task : null });
  };

function withLocation({ checkpoints }: CourseDraft, token: string, location: RoutePoint | null) {
  return {
    checkpoints: checkpoints.map((each) => (each.checkpoint_token === token ? { ...each, location } : each)),
  };
}

export const placeCheckpoint =
  (token: string, { lat, lng }: RoutePoint): Step =>
  (state) =>
    edited(state, withLocation(state.draft, token, readLocation(lat, lng)), {
      task: state.task?.placing ? null : state.task,
    });

export const clearCheckpointLocation =
  (token: string): Step =>
  (state) => {
    const placesAnother = state.task?.placing && state.task.placing !== token;
    return edited(state, withLocation(state.draft, token, null), { task: placesAnother ? state.task : null });
  };

/**
 * Completes the operator's current task, or runs `otherwise` if there is none. A checkpoint is placed at `place`, which
 * can differ from the clicked point.
 */
export const clickAt =
  (point: RoutePoint, otherwise?: Step, place = point): Step =>
  (state) => {
    const { task } = state;
    if (!task) return otherwise?.(state) ?? state;
    return (
      task.placing === undefined ? moveRoutePoint(task.moving, point) : placeCheckpoint(task.placing, place)
    )(state);
  };

/** Unlike `addRoutePoint`, this does not mark the route as drawn by hand. */
export const routeThroughCheckpoint =
  (point: RoutePoint): Step =>
  (state) =>
    edited(state, { routePoints: [...state.draft.routePoints, point] }, { mode: 'edit' });

/** Appends the point if `index` is omitted. */
export const addRoutePoint =
  (point: RoutePoint, index?: number): Step =>
  (state) => {
    const routePoints = [...state.draft.routePoints];
    routePoints.splice(index ?? routePoints.length, 0, point);
    return edited(state, { routePoints, ...DRAWN }, { mode: 'edit' });
  };

export const clickHandle =
  (index: number, append: (point: RoutePoint) => Step = addRoutePoint, place?: RoutePoint): Step =>
  (state) => {
    const point = state.draft.routePoints[index];
    if (!point || state.task) return point ? clickAt(point, undefined, place)(state) : state;
    const next = append(point)(state);
    return {
      ...next,
      handleClick: { index, before: { ...state, handleClick: undefined }, after: next.draft },
    };
  };

/** The first click had appended a copy of the point to the route, so the copy is deleted too. */
export const doubleClickHandle: Step = (state) => {
  if (state.handleClick?.after !== state.draft) return state;
  const { index, before } = state.handleClick;
  return before.mode === 'edit' && before.draft.routePoints.length > 2 ? deletePoint(index)(before) : before;
};

export const deletePoint =
  (index: number): Step =>
  (state) => {
    if (!state.draft.routePoints[index]) return state;
    const routePoints = state.draft.routePoints.filter((_point, each) => each !== index);
    let { task } = state;
    if (task?.moving !== undefined && task.moving >= index)
      task = task.moving === index ? null : { moving: task.moving - 1 };
    return edited(state, { routePoints }, { task, mode: routePoints.length < 2 ? 'view' : state.mode });
  };

export const reverseRoute: Step = (state) => {
  const routePoints = [...state.draft.routePoints].reverse();
  const moving = state.task?.moving;
  return edited(
    state,
    { routePoints },
    moving === undefined ? {} : { task: { moving: routePoints.length - 1 - moving } },
  );
};

export const clearRoute: Step = (state) =>
  edited(
    state,
    { routePoints: [], ...DRAWN },
    { mode: 'view', task: null, fitPending: false, isRaceLocationOpen: false },
  );

export type ImportedRoute = Pick<CourseDraft, 'routePoints' | 'sourceType' | 'sourceFilename'>;

export const importRoute =
  (route: ImportedRoute): Step =>
  (state) =>
    edited(state, route, { mode: 'edit', task: null, fitPending: true });

type RaceLocation = Partial<Pick<CourseDraft, 'defaultLocation' | 'defaultCenter' | 'defaultZoom'>>;

/** The location is already stored, so it does not count as an unsaved change. */
export const setRaceLocation =
  (location: RaceLocation): Step =>
  (state) => ({ ...state, draft: { ...state.draft, ...location } });

export const lacksRaceLocation = ({ defaultLocation, defaultCenter }: CourseDraft) =>
  !defaultLocation || !defaultCenter;

export const suggestRaceLocation =
  (location: RaceLocation): Step =>
  (state) =>
    lacksRaceLocation(state.draft) ? edited(state, location) : state;

/**
 * Adopts checkpoint changes from outside the designer, because saving the course would undo them. Locations that were
 * edited in the designer are kept.
 */
export const followCheckpoints =
  (before: CourseDraft['checkpoints'], stored: CourseDraft['checkpoints']): Step =>
  (state) => {
    const checkpoints = stored.map((checkpoint) => {
      const [old, own] = [before, state.draft.checkpoints].map((list) =>
        list.find((each) => each.checkpoint_token === checkpoint.checkpoint_token),
      );
      const isEdited = own && !isSame(own.location, old?.location);
      return isEdited ? { ...checkpoint, location: own.location } : checkpoint;
    });
    if (isSame(checkpoints, state.draft.checkpoints)) return state;
    return { ...state, draft: { ...state.draft, checkpoints } };
  };

const isSame = (a: unknown, b: unknown) => JSON.stringify(a) === JSON.stringify(b);

/** Edits that the operator made during the save remain unsaved. */
export const markSaved = (sent: DesignerState) =>
  forRace(sent.raceToken, (state) => ({
    ...state,
    dirty: state.dirty && state.draft !== sent.draft,
    mode: modeOf(state.draft.routePoints),
    task: state.task?.placing ? null : state.task,
  }));
