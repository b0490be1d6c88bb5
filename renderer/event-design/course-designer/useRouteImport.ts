/*
 * Turns a chosen route file into the designer's route, and stops for a confirmation when unsaved
 * drawn work would be lost. importRouteFile reads the file and either applies the route at once or
 * parks it in pendingRoute. A parked route then waits for a call of applyRoute or dismiss.
 */
import { useState } from 'react';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { forRace, importRoute, type ImportedRoute } from './designerState';
import { readRouteFile } from './routeFile';
import type { Designer } from './useCourseDesigner';
import type { MapLocation } from './useMapLocation';

export function useRouteImport({ state, apply }: Designer, { locateRoute }: MapLocation) {
  /** An imported route that would replace an unsaved drawn route. The operator has to confirm it first. */
  const [pendingRoute, setPendingRoute] = useState<ImportedRoute | null>(null);

  async function applyRoute(route: ImportedRoute): Promise<void> {
    // Cleared first, so that a confirmed route stops being pending before the map lookup is
    // awaited.
    setPendingRoute(null);
    apply(forRace(state.raceToken, importRoute(route)));
    await locateRoute(route.routePoints);
    showSuccessToast('Route imported');
  }

  async function importRouteFile(file: File): Promise<void> {
    const { dirty, draft } = state;
    try {
      // A falsy result means an unsupported file type, while a failed read throws and ends in the
      // catch below. A drawing with fewer than 2 points is replaced without asking.
      const route = await readRouteFile(file);
      if (!route) showInfoToast('Only GPX and KML files are supported.');
      else if (dirty && draft.sourceType === 'DRAWN' && draft.routePoints.length >= 2) setPendingRoute(route);
      else await applyRoute(route);
    } catch (error) {
      showErrorToast(error, 'The route file could not be imported.');
    }
  }

  return { importRouteFile, pendingRoute, applyRoute, dismiss: () => setPendingRoute(null) };
}
