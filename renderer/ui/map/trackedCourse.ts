import type { Palette } from '@mui/material/styles';
import L from 'leaflet';
import type { RaceLiveTrackingModel } from '../../domain/course/liveTracking';
import { isFinish, type LiveTrackingCheckpointGroup } from '../../domain/course/trackingCheckpoints';
import { discIcon, pinIcon } from './mapShapes';

/** Returns null if a start checkpoint is already on the map. */
export function routeStartPin(model: RaceLiveTrackingModel, palette: Palette): L.Marker | null {
  const [start, second] = model.routePoints;
  if (model.hasMappedStartCheckpoint || !start || !second) return null;
  return L.marker(start, {
    icon: discIcon('live-tracking-route-start-pin', palette.success.main, 20),
    zIndexOffset: 2800,
    keyboard: false,
  });
}

export function checkpointGroupPin(
  { point, items }: LiveTrackingCheckpointGroup,
  palette: Palette,
): L.Marker {
  const color = items.some(isFinish) ? palette.success.main : palette.error.main;
  return L.marker(point, {
    icon: pinIcon('live-tracking-checkpoint-pin', color, 28),
    zIndexOffset: 3000,
    keyboard: false,
  });
}
