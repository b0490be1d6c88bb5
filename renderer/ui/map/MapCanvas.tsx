import Box from '@mui/material/Box';
import L from 'leaflet';
import 'leaflet/dist/leaflet.css';
import { useEffect, useRef } from 'react';
import { settings } from '../../settings';
import { DEFAULT_MAP_VIEW, MAX_MAP_ZOOM } from './mapView';

interface MapCanvasProps {
  /** Must be a constant, because every change creates a new map. */
  options?: L.MapOptions;
  /** Called with null before the map is removed. */
  onMap: (map: L.Map | null) => void;
}

/** Fills its parent element, which must be positioned. Works offline, but without a background. */
export function MapCanvas({ options, onMap }: MapCanvasProps) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const map = L.map(element.current!, {
      ...DEFAULT_MAP_VIEW,
      preferCanvas: true,
      zoomControl: false,
      // An animation that ends after the map was removed throws an error.
      zoomAnimation: false,
      ...options,
    });
    const { tileUrl, tileSubdomains: subdomains, tileAttribution: attribution } = settings.map;
    L.tileLayer(tileUrl, { subdomains, attribution, maxZoom: MAX_MAP_ZOOM, crossOrigin: true }).addTo(map);
    map.attributionControl.setPrefix(false);

    const observer = new ResizeObserver(() => map.invalidateSize());
    observer.observe(element.current!);
    onMap(map);
    return () => {
      observer.disconnect();
      onMap(null);
      map.remove();
    };
  }, [options, onMap]);

  return (
    <Box sx={{ position: 'absolute', inset: 0, isolation: 'isolate' }}>
      <div ref={element} style={{ height: '100%', background: '#dde1e4', fontFamily: 'inherit' }} />
    </Box>
  );
}
