/*
 * Checks where a checkpoint lands when the operator clicks on or beside a long route. A stub map
 * supplies just the projection and the mouse position, so no real map is drawn. The same placement
 * is tried through a handle's click event and through a click on the map.
 */
import L from 'leaflet';
import { expect, it } from 'vitest';
import { toLineStringGeometry, type RoutePoint } from '../../domain/course/route';
import { clickOnMap, routeHandles, type Drawing } from './courseLayers';
import { loadCourseDraft, startTask, type Step } from './designerState';

/** This route is so long that only every fifth point has a handle. */
const route = Array.from({ length: 1000 }, (_, index) => ({ lat: 50, lng: 8 + index / 1000 }));
const race = {
  race_token: 'A',
  course: { geometry: JSON.stringify(toLineStringGeometry(route)) },
  checkpoints: [{ checkpoint_token: 'lake' }],
};
/**
 * A state in which the next click places the checkpoint, which has no location yet.
 */
const placing = startTask({ placing: 'lake' })(loadCourseDraft(race, [{ checkpoint_token: 'lake' }]));
const placeAfter = (step: Step) => step(placing).draft.checkpoints[0]!.location;

/** At zoom level 11, neighbouring route points are less than two pixels apart. */
const mapClickedAt = (clicked: RoutePoint) =>
  ({
    // One degree of longitude is about 1456 pixels here, so a step of 0.001 degrees is about 1.5
    // pixels.
    project: (point: L.LatLngExpression) => L.CRS.EPSG3857.latLngToPoint(L.latLng(point), 11),
    mouseEventToLatLng: () => L.latLng(clicked),
  }) as unknown as L.Map;

it('places a checkpoint on the nearest route point, even if the operator clicks a handle', () => {
  // About 4.5 pixels above the route, well within the click tolerance of 14.
  const clicked = { lat: 50.002, lng: route[502]!.lng };
  const map = mapClickedAt(clicked);
  let step: Step | undefined;
  const drawing = { t: (key: string) => key, palette: { warning: {} }, apply: (done: Step) => (step = done) };
  // Handle 100 belongs to point 502, because 100 * 999 / 199 rounds to 502.
  const handle = routeHandles(map, route, true, drawing as unknown as Drawing)[100]!;
  handle.fire('click', { originalEvent: { detail: 1 } });
  expect(placeAfter(step!)).toEqual(route[502]);
  expect(placeAfter(clickOnMap(map, route, L.latLng(clicked)))).toEqual(route[502]);
});

it('places a checkpoint exactly where the operator clicks if the route is not nearby', () => {
  // More than 200 pixels from the route, so no route point attracts the click.
  const clicked = { lat: 50.1, lng: 8.5 };
  expect(placeAfter(clickOnMap(mapClickedAt(clicked), route, L.latLng(clicked)))).toEqual(clicked);
});
