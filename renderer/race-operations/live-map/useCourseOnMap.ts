/*
 * Draws the course on the map, with the route, the start and a pin for each group of checkpoints,
 * and fits the view to the route. Drawing and fitting are kept apart: the layers are made anew
 * when the course, name, theme or language changes, while a ref remembers for which map and route
 * the view was last fitted.
 */
import { useTheme, type Palette } from '@mui/material/styles';
import type L from 'leaflet';
import { useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import type { RaceLiveTrackingModel } from '../../domain/course/liveTracking';
import type { LiveTrackingCheckpointGroup, Translate } from '../../domain/course/trackingCheckpoints';
import { MISSING_TEXT } from '../../domain/course/trackingLeaders';
import {
  BELOW_PIN,
  escapeMarkup,
  fitRoute,
  labelMarker,
  routeLines,
  withTooltip,
} from '../../ui/map/mapShapes';
import { checkpointGroupPin, routeStartPin } from '../../ui/map/trackedCourse';
import { useMapLayer } from '../../ui/map/useMapLayer';
import { checkpointRole } from './liveMapModel';

/** The map zooms only when the route changes, so that new counts do not move the map. */
export function useCourseOnMap(
  map: L.Map | null,
  course: RaceLiveTrackingModel,
  raceName: string | null | undefined,
): void {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const draw = useCallback(() => {
    const [shadow, line] = routeLines(course.routePoints, { color: palette.primary.main, weight: 6 });
    const start = routeStartPin(course, palette);
    // Without a start pin there is no position for its label, so both are left out of the layers
    // below.
    const startLabel =
      start && labelMarker(start.getLatLng(), [escapeMarkup(t('START'))], { lift: 14, zIndexOffset: 2750 });
    return [
      shadow,
      withTooltip(line, raceName || t('Race course'), { sticky: true }),
      ...(start && startLabel ? [startLabel, withTooltip(start, t('START'), BELOW_PIN)] : []),
      ...course.checkpointGroups.flatMap((group) => countingPin(group, palette, t)),
    ];
  }, [course, raceName, palette, t]);
  useMapLayer(map, draw);

  // Remembers the map as well as the route, because a new map object has to be fitted even if the
  // route is the same.
  const fitted = useRef<{ map: L.Map; key: string }>(null);
  useEffect(() => {
    const { routePoints: route, routeDistanceMeters } = course;
    // Compares the route by its number of points, both ends and its distance. A course object
    // rebuilt with other counts gives the same text, so the effect returns early; a change that
    // touches none of these four values does not refit the map.
    const key = JSON.stringify([route.length, route[0], route.at(-1), routeDistanceMeters]);
    if (!map || (fitted.current?.map === map && fitted.current.key === key)) return;
    fitted.current = { map, key };
    fitRoute(map, route);
  }, [map, course]);
}

function countingPin(group: LiveTrackingCheckpointGroup, palette: Palette, t: Translate): L.Layer[] {
  // Only a missing count becomes the placeholder; zero is shown as 0. The result is markup, so the
  // text in it is escaped.
  const colored = (color: string, count: number | null) =>
    `<span style="color:${color}">${escapeMarkup(String(count ?? MISSING_TEXT))}</span>`;
  const pills = group.items.map((item) => {
    const name = escapeMarkup(`${item.checkpointName} · ${checkpointRole(item, t).tag}`);
    return `${name} ${colored(palette.success.light, item.crossedCount)}/${colored(palette.error.light, item.notCrossedCount)}`;
  });
  const tooltip = group.items.map((item) => {
    // Drops only null, so the counts 12 and 0 still give 12/0. Unlike the pill, the tooltip leaves
    // out a missing count instead of showing a placeholder.
    const counts = [item.crossedCount, item.notCrossedCount].filter((count) => count !== null);
    return `${item.checkpointName} (${checkpointRole(item, t).code}): ${counts.join('/')}`;
  });
  return [
    labelMarker(group.point, pills, { lift: 38 }),
    withTooltip(checkpointGroupPin(group, palette), tooltip.join(' • '), BELOW_PIN),
  ];
}
