import L from 'leaflet';
import { useEffect } from 'react';

/** Shows the layers that `draw` returns. If `draw` is a new function, all layers are replaced. */
export function useMapLayer(map: L.Map | null, draw: () => L.Layer[]): void {
  useEffect(() => {
    if (!map) return;
    const group = L.layerGroup(draw()).addTo(map);
    return () => void group.remove();
  }, [map, draw]);
}
