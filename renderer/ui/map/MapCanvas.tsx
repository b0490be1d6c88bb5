import Box from '@mui/material/Box';
import L from 'leaflet';
import 'leaflet/dist/leaflet.css';
import { useEffect, useRef } from 'react';
import { settings } from '../../settings';
import { DEFAULT_MAP_VIEW, MAX_MAP_ZOOM } from './mapView';

interface MapCanvasProps {
  /** A constant: the map is made anew when it changes. */
  options?: L.MapOptions;
  /** Given the map once it is there, and null when it goes. */
  onMap: (map: L.Map | null) => void;
}

/** A map that fills its positioned parent. Without tiles it is a plain surface on which all else still works. */
export function MapCanvas({ options, onMap }: MapCanvasProps) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const map = L.map(element.current!, {
      ...DEFAULT_MAP_VIEW,
      preferCanvas: true,
      zoomControl: false,
      // An animation that ends after its map is gone throws.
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
