import L from 'leaflet';
import { useEffect, useEffectEvent, useState } from 'react';
import type { RoutePoint } from '../../domain/course/route';

const PANE = 'dots';
/** Above pins and labels, but below tooltips. */
const PANE_Z_INDEX = '620';

interface MapDotProps {
  map: L.Map;
  point: RoutePoint;
  color: string;
  label: string;
  emphasized?: boolean;
  onPress?: () => void;
  onHover?: (isOver: boolean) => void;
}

/** One SVG renderer for each map. A canvas would block the pointer events of the pins below it. */
const renderers = new WeakMap<L.Map, L.Renderer>();

function rendererOf(map: L.Map): L.Renderer {
  if (!renderers.has(map)) {
    map.createPane(PANE).style.zIndex = PANE_Z_INDEX;
    renderers.set(map, L.svg({ pane: PANE }));
  }
  return renderers.get(map)!;
}

/** A participant on a map. The marker is moved instead of replaced, so that it keeps its hover state. */
export function MapDot({ map, point, color, label, emphasized = false, onPress, onHover }: MapDotProps) {
  const [dot, setDot] = useState<L.CircleMarker | null>(null);
  const press = useEffectEvent(() => onPress?.());
  const hover = useEffectEvent((isOver: boolean) => onHover?.(isOver));
  const interactive = onPress !== undefined;

  useEffect(() => {
    const style = { color: '#fff', weight: 2, fillOpacity: 1, radius: 7 };
    const marker = L.circleMarker([0, 0], {
      ...style,
      interactive,
      bubblingMouseEvents: false,
      renderer: rendererOf(map),
    })
      .on({ click: () => press(), mouseover: () => hover(true), mouseout: () => hover(false) })
      .addTo(map);
    setDot(marker);
    return () => void marker.remove();
  }, [map, interactive]);

  useEffect(() => void dot?.setLatLng(point), [dot, point]);

  useEffect(() => {
    const element = dot?.getElement();
    if (!dot || !element) return;
    dot.setStyle({ fillColor: color }).setRadius(emphasized ? 10 : 7);
    element.setAttribute('role', 'img');
    element.setAttribute('aria-label', label);
    element.setAttribute(
      'style',
      `outline:none;filter:drop-shadow(0 0 ${emphasized ? `5px ${color}` : '1px #000'})`,
    );
    if (emphasized) dot.bringToFront();
  }, [dot, color, label, emphasized]);
  return null;
}
