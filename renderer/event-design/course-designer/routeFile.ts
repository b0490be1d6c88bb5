import { gpx, kml } from '@tmcw/togeojson';
import { isOnEarth } from '../../domain/course/route';
import { buildRouteFromGeoJson } from '../../domain/course/routeFromGeoJson';
import type { ImportedRoute } from './designerState';

export const ROUTE_FILE_TYPES = '.gpx,.kml,application/gpx+xml,application/vnd.google-earth.kml+xml';
const MAX_FILE_BYTES = 30 * 2 ** 20;
/** Limited because every list of races contains the routes of all races. */
const MAX_ROUTE_POINTS = 100_000;

/**
 * Returns null if the file is neither GPX nor KML. If it contains no usable route, throws an error with a message for
 * the operator.
 */
export async function readRouteFile(file: File): Promise<ImportedRoute | null> {
  const sourceType = file.name.split('.').at(-1)?.toUpperCase();
  if (sourceType !== 'GPX' && sourceType !== 'KML') return null;
  if (file.size > MAX_FILE_BYTES) throw new Error('The route file is too large.');

  const xml = new DOMParser().parseFromString(await file.text(), 'application/xml');
  if (xml.querySelector('parsererror')) throw new Error('The file could not be parsed as valid XML.');

  const routePoints = buildRouteFromGeoJson(sourceType === 'GPX' ? gpx(xml) : kml(xml));
  if (routePoints.length > MAX_ROUTE_POINTS) throw new Error('The route file is too large.');
  if (!routePoints.every(isOnEarth)) throw new Error('The imported route has coordinates out of range.');
  return { routePoints, sourceType, sourceFilename: file.name };
}
