/*
 * Connects the designer's state to the Leaflet map. `useCourseMap` draws other races, the current
 * route and the checkpoints as three separate layers, and turns map clicks into steps.
 * `useCourseView` moves the visible area, either to a new route or to a known location. Both send
 * changes back through `apply`, so the map itself holds no course data.
 */
import { useTheme } from '@mui/material/styles';
import type L from 'leaflet';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { RoutePoint } from '../../domain/course/route';
import { fitRoute } from '../../ui/map/mapShapes';
import { DEFAULT_MAP_VIEW } from '../../ui/map/mapView';
import { useMapLayer } from '../../ui/map/useMapLayer';
import {
  checkpointPin,
  clickOnMap,
  otherRoutes,
  routeHandles,
  routeWithEnds,
  type MenuTarget,
} from './courseLayers';
import { updateState } from './designerState';
import type { Designer } from './useCourseDesigner';

/** A newly opened tab needs this time to reach its final size. */
const VIEW_DELAY_MS = 80;

export function useCourseMap(map: L.Map | null, { races, state, apply }: Designer, showsUnused: boolean) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const [menu, openMenu] = useState<MenuTarget | null>(null);
  const { raceToken, mode } = state;
  const { routePoints: route, checkpoints } = state.draft;
  // Kept stable between renders, because the draw callbacks depend on its identity. A fresh object
  // each time would change all three of them on every render.
  const drawing = useMemo(() => ({ t, palette, apply, openMenu }), [t, palette, apply]);

  const drawOtherRaces = useCallback(
    () =>
      otherRoutes(
        races.filter((race) => race.race_token !== raceToken),
        drawing,
      ),
    [races, raceToken, drawing],
  );
  const drawRoute = useCallback(
    () =>
      map
        ? [...routeWithEnds(map, route, drawing), ...routeHandles(map, route, mode === 'edit', drawing)]
        : [],
    [map, route, mode, drawing],
  );
  // Unused checkpoints appear only on request. `flatMap` lets a hidden checkpoint contribute
  // nothing to the layer.
  const drawCheckpoints = useCallback(
    () =>
      checkpoints.flatMap((each) =>
        showsUnused || each.usedInSelectedRace ? checkpointPin(each, drawing) : [],
      ),
    [checkpoints, showsUnused, drawing],
  );
  useMapLayer(map, drawOtherRaces);
  useMapLayer(map, drawRoute);
  useMapLayer(map, drawCheckpoints);

  // The handler works with the route from its own render, so it is replaced whenever the route
  // changes. Removal needs the same function that was registered.
  useEffect(() => {
    if (!map) return;
    const click = ({ latlng }: L.LeafletMouseEvent) => apply(clickOnMap(map, route, latlng));
    map.on('click', click);
    return () => void map.off('click', click);
  }, [map, route, apply]);

  return { menu, closeMenu: () => openMenu(null) };
}

/** Fits the map to a new route. If there is no route, shows the location of the race or event. */
export function useCourseView(
  map: L.Map | null,
  { state, apply, isActive }: Designer,
  eventPoint?: RoutePoint,
): void {
  const { fitPending } = state;
  const { routePoints: route, defaultCenter, defaultZoom } = state.draft;
  const center = defaultCenter ?? eventPoint ?? DEFAULT_MAP_VIEW.center;
  // The stored zoom counts only together with a stored center. With a zoom of 12 but no center,
  // the default zoom is used, since 12 was not chosen for the fallback place. A stored zoom of 0
  // is kept.
  const zoom = (defaultCenter && defaultZoom) ?? DEFAULT_MAP_VIEW.zoom;
  const appliedView = useRef('');

  // While the tab is inactive nothing happens, and a pending fit waits until it is shown. Each
  // change of a dependency cancels the running timer and starts a new one.
  useEffect(() => {
    if (!map || !isActive) return;
    const timer = setTimeout(() => {
      // Leaflet remembers the container's size, so it must measure again before a fit or a new
      // view is calculated.
      map.invalidateSize();
      const view = `${center.lat} ${center.lng} ${zoom}`;
      if (fitPending) {
        fitRoute(map, route);
        // Without this reset, each later edit of the route would fit the map again and move it
        // under the operator's hands.
        apply(updateState({ fitPending: false }));
      } else if (route.length === 0 && view !== appliedView.current) {
        appliedView.current = view;
        map.setView(center, zoom, { animate: false });
      }
    }, VIEW_DELAY_MS);
    return () => clearTimeout(timer);
  }, [map, isActive, fitPending, route, center, zoom, apply]);
}
