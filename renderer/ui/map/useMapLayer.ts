import L from 'leaflet';
import { useEffect } from 'react';

/** Shows what `draw` answers, and draws it anew as a whole when `draw` is another function. */
export function useMapLayer(map: L.Map | null, draw: () => L.Layer[]): void {
  useEffect(() => {
    if (!map) return;
    const group = L.layerGroup(draw()).addTo(map);
    return () => void group.remove();
  }, [map, draw]);
}
