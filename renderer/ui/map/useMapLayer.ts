import L from 'leaflet';
import { useEffect } from 'react';

/** Shows the layers that `draw` returns. A new `draw` function replaces all layers. */
export function useMapLayer(map: L.Map | null, draw: () => L.Layer[]): void {
  useEffect(() => {
    if (!map) return;
    const group = L.layerGroup(draw()).addTo(map);
    return () => void group.remove();
  }, [map, draw]);
}
