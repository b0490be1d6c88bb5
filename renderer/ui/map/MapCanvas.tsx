import Box from '@mui/material/Box';
import L from 'leaflet';
import 'leaflet/dist/leaflet.css';
import { useEffect, useRef } from 'react';
import { settings } from '../../settings';
import { DEFAULT_MAP_VIEW, MAX_MAP_ZOOM } from './mapView';

interface MapCanvasProps {
  /** Must be a constant, because the map is created again whenever this value changes. */
  options?: L.MapOptions;
  /** Called with the map after it is created, and with null before it is removed. */
  onMap: (map: L.Map | null) => void;
}

/**
 * A map that fills its parent element, which must be positioned. Without an internet connection, the map has no
 * background, but everything else works.
 */
export function MapCanvas({ options, onMap }: MapCanvasProps) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const map = L.map(element.current!, {
      ...DEFAULT_MAP_VIEW,
      preferCanvas: true,
      zoomControl: false,
      // Turned off, because an animation that ends after the map was removed throws an error.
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
