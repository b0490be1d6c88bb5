/*
 * Draws the course as Leaflet layers and turns mouse events on them into steps for the designer
 * state. Layers are built from the data they are given, and a click or finished drag does not edit
 * them but passes a step to `Drawing.apply`. Clicks are compared with the route in screen pixels,
 * so the same tolerance applies at every zoom level. A single click carries several possible
 * meanings, and `clickAt` or `clickHandle` picks one by the state at that time.
 */
import type { Palette } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import L from 'leaflet';
import {
  cumulativeRouteDistances,
  indexOfSmallest,
  readCourseRoute,
  type Route,
  type RoutePoint,
} from '../../domain/course/route';
import type { Race } from '../../domain/generated/records';
import {
  BELOW_PIN,
  discIcon,
  escapeMarkup,
  labelMarker,
  pinIcon,
  routeLines,
  withTooltip,
} from '../../ui/map/mapShapes';
import {
  formatCourseDistance,
  MAX_ROUTE_HANDLES,
  sampleHandleIndexes,
  type CourseCheckpointDraft,
} from './courseDraft';
import {
  addRoutePoint,
  clickAt,
  clickHandle,
  doubleClickHandle,
  moveRoutePoint,
  placeCheckpoint,
  routeThroughCheckpoint,
  type Step,
} from './designerState';

/**
 * The distance at which a click still counts as being on the route, both for inserting a point and
 * for placing a checkpoint.
 */
const CLICK_TOLERANCE_PIXELS = 14;

/** What the operator right-clicked, and the position of the click in the window. */
export type MenuTarget = { top: number; left: number } & (
  { pointIndex: number } | { checkpoint: CourseCheckpointDraft }
);

export interface Drawing {
  t: TFunction;
  palette: Palette;
  apply: (step: Step) => void;
  openMenu: (target: MenuTarget) => void;
}

/** The map repeats beyond the 180th meridian. Converts positions there to normal coordinates. */
function pointOf(position: L.LatLng): RoutePoint {
  const { lat, lng } = position.wrap();
  return { lat, lng };
}

function pointerOf({ originalEvent }: L.LeafletMouseEvent) {
  // Keeps the browser's own context menu from opening on top of the designer's menu.
  originalEvent.preventDefault();
  return { top: originalEvent.clientY, left: originalEvent.clientX };
}

/** Near the route, returns the nearest route point. Otherwise, returns the clicked point. */
function checkpointPlaceAt(map: L.Map, route: Route, position: L.LatLng): RoutePoint {
  const clicked = map.project(position);
  const distances = route.map((point) => clicked.distanceTo(map.project(point)));
  const nearest = indexOfSmallest(distances);
  // Null means that the route is empty, so there is nothing to attract the click.
  return nearest !== null && distances[nearest]! <= CLICK_TOLERANCE_PIXELS
    ? route[nearest]!
    : pointOf(position);
}

/**
 * Works out what the click would mean for both possible uses, a new route point and a checkpoint,
 * and leaves the choice to `clickAt`. With `prefersInsert`, a new point goes into the nearest
 * segment however far away the click is.
 */
export function clickOnMap(map: L.Map, route: Route, position: L.LatLng, prefersInsert = false): Step {
  const clicked = map.project(position);
  const pixels = route.map((point) => map.project(point));
  // Segment `index` joins points `index` and `index + 1`. Dropping the first point pairs each
  // remaining point with its predecessor, so a route of three points has two segments and a single
  // point has none.
  const distances = pixels
    .slice(1)
    .map((to, index) => L.LineUtil.pointToSegmentDistance(clicked, pixels[index]!, to));
  const nearest = indexOfSmallest(distances);
  // The null check has to come first, because without a segment there is nothing to insert into,
  // even with `prefersInsert`.
  const inserts = nearest !== null && (prefersInsert || distances[nearest]! <= CLICK_TOLERANCE_PIXELS);
  const point = pointOf(position);
  // A hit on segment 1, between points 1 and 2, gives position 2 for the new point. Without a
  // position, the point is added at the end.
  const add = addRoutePoint(point, inserts ? nearest + 1 : undefined);
  return clickAt(point, add, checkpointPlaceAt(map, route, position));
}

export function otherRoutes(races: readonly Race[], { t, palette }: Drawing): L.Layer[] {
  // The colours repeat after four races. The index counts races without a route too, so a race
  // keeps its colour when another one gains or loses its route.
  const colors = [palette.info, palette.success, palette.warning, palette.secondary];
  return races.flatMap((race, index) => {
    const route = readCourseRoute(race.course);
    if (route.length < 2) return [];
    const style = { color: colors[index % colors.length]!.main, weight: 4, opacity: 0.42, dashArray: '10 8' };
    const [shadow, line] = routeLines(route, style, 0.12);
    withTooltip(line, race.name || t('Race {{value}}', { value: index + 1 }), { sticky: true });
    // Keeps the other routes behind the selected route, even if they are added to the map later.
    return [line, shadow].map((path) => path.on('add', () => path.bringToBack()));
  });
}

/** Detects double-clicks by `detail`. Markers receive no `dblclick` event, because the first click replaces them. */
function onPointClick(marker: L.Marker, click: (event: MouseEvent) => Step, { apply }: Drawing): L.Marker {
  // The first click of a double-click arrives with `detail` 1 and has already applied its own
  // step. `doubleClickHandle` therefore runs on a state that this click has changed, and has to
  // take that into account.
  return marker.on('click', ({ originalEvent }) =>
    apply(originalEvent.detail >= 2 ? doubleClickHandle : click(originalEvent)),
  );
}

export function routeWithEnds(map: L.Map, route: Route, drawing: Drawing): L.Layer[] {
  if (route.length < 2) return [];
  const { t, palette, apply } = drawing;
  // With `bubblingMouseEvents` off, a click on the line does not also reach the map, where it
  // could be handled a second time.
  const [shadow, line] = routeLines(
    route,
    { color: palette.primary.main, weight: 7, bubblingMouseEvents: false },
    0.28,
  );
  // The operator hit the line itself, so the new point belongs between two existing ones and not
  // at the end.
  line.on('click', ({ latlng }) => apply(clickOnMap(map, route, latlng, true)));

  // The start and finish badges mark the first and last route point. They act like handles but
  // pass `routeThroughCheckpoint` to `clickHandle`, where ordinary handles pass `addRoutePoint`.
  const badge = (index: number, letter: string, color: string, name: string) => {
    const marker = L.marker(route[index]!, {
      icon: discIcon('course-designer-endpoint-icon', color, 28, letter),
      keyboard: false,
    });
    return onPointClick(withTooltip(marker, name), () => clickHandle(index, routeThroughCheckpoint), drawing);
  };
  return [
    shadow,
    line,
    badge(0, 'S', palette.success.main, t('Start')),
    badge(route.length - 1, 'F', palette.error.main, t('Finish')),
  ];
}

/**
 * Creates a marker for each sampled index only, yet every marker keeps the index of its point in
 * the full route. Steps from a sampled handle thus still refer to the right point.
 */
export function routeHandles(map: L.Map, route: Route, draggable: boolean, drawing: Drawing): L.Layer[] {
  const { t, palette, apply, openMenu } = drawing;
  const isSampled = route.length > MAX_ROUTE_HANDLES;
  // Measured over the full route, so the distances in the tooltips do not depend on the sampling.
  const distances = cumulativeRouteDistances(route);
  return sampleHandleIndexes(route.length).map((index) => {
    const values = { value: index + 1, distance: formatCourseDistance(distances[index]!) };
    const tooltip = isSampled
      ? t('Sampled route point {{value}} · {{distance}} from start', values)
      : t('Route point {{value}} · {{distance}} from start', values);
    const icon = discIcon(
      'course-designer-vertex-icon',
      palette[isSampled ? 'warning' : 'primary'].main,
      20,
      String(index + 1),
    );
    // The z-index offsets set the stacking: handles at 2000, checkpoint pins at 3000 and their
    // labels at 3200. A pin on a route point therefore receives the click before the handle below
    // it.
    const handle = L.marker(route[index]!, { icon, draggable, zIndexOffset: 2000, keyboard: false });
    // On a long route, a point without a handle may be nearer to the click.
    const click = (event: MouseEvent) =>
      clickHandle(index, addRoutePoint, checkpointPlaceAt(map, route, map.mouseEventToLatLng(event)));
    // The position is read when the drag ends, so a whole drag results in one step.
    return onPointClick(withTooltip(handle, tooltip, { offset: [0, -10] }), click, drawing)
      .on('dragend', () => apply(moveRoutePoint(index, pointOf(handle.getLatLng()))))
      .on('contextmenu', (event) => openMenu({ ...pointerOf(event), pointIndex: index }));
  });
}

/**
 * Draws a checkpoint as a pin with a separate name label. Pins of checkpoints that the race does
 * not use look paler and can be clicked, but not dragged or opened in the menu. Without a location
 * there is nothing to draw.
 */
export function checkpointPin(
  checkpoint: CourseCheckpointDraft,
  { t, palette, apply, openMenu }: Drawing,
): L.Layer[] {
  const { checkpoint_token, name, location, usedInSelectedRace: isUsed } = checkpoint;
  if (!location) return [];

  // One START or FINISH pass is enough to colour the pin as an end, even if the race also passes
  // the checkpoint in between.
  const isEnd = checkpoint.checkpoint_types.some((type) => type === 'START' || type === 'FINISH');
  const usedColor = isEnd ? palette.success.main : palette.custom.accent;
  const icon = pinIcon('course-designer-checkpoint-icon', isUsed ? usedColor : palette.info.main);
  const pin = L.marker(location, {
    icon,
    draggable: isUsed,
    opacity: isUsed ? 1 : 0.92,
    zIndexOffset: 3000,
    keyboard: false,
  });
  const label = labelMarker(location, [escapeMarkup(name)], { maxWidth: 116, zIndexOffset: 3200 });
  withTooltip(pin, `${name} · ${isUsed ? t('Used in selected race') : t('Not in selected race')}`, BELOW_PIN);
  // Only a checkpoint of the race offers a step that takes the route through it. For others the
  // step is undefined, and `clickAt` just receives the location.
  pin.on('click', () => apply(clickAt(location, isUsed ? routeThroughCheckpoint(location) : undefined)));
  if (!isUsed) return [label, pin];

  pin
    .on('dragstart', () => {
      pin.closeTooltip();
      // The label is a marker of its own and does not follow the pin, so it is hidden instead of
      // staying behind at the old place.
      label.setOpacity(0);
    })
    .on('dragend', () => apply(placeCheckpoint(checkpoint_token, pointOf(pin.getLatLng()))))
    .on('contextmenu', (event) => openMenu({ ...pointerOf(event), checkpoint }));
  return [label, pin];
}
