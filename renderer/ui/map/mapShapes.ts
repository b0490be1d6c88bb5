import L from 'leaflet';
import type { Route, RoutePoint } from '../../domain/course/route';

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#039;',
};
const CENTERED = 'box-sizing:border-box;display:grid;place-items:center;box-shadow:0 1px 4px #0006';

/** Every string on a map must be escaped, because the map library interprets strings as HTML. */
export function escapeMarkup(text: string): string {
  return text.replace(/[&<>"']/g, (character) => ENTITIES[character]!);
}

export function withTooltip<Layer extends L.Layer>(
  layer: Layer,
  text: string,
  options?: L.TooltipOptions,
): Layer {
  return layer.bindTooltip(escapeMarkup(text), { direction: 'top', ...options });
}

export const BELOW_PIN: L.TooltipOptions = { direction: 'bottom', offset: [0, 12] };

export function routeLines(
  route: Route,
  style: L.PolylineOptions & { weight: number },
  shadowOpacity = 0.18,
) {
  const shadowStyle = { color: '#000', opacity: shadowOpacity, weight: style.weight + 4, interactive: false };
  return [L.polyline([...route], shadowStyle), L.polyline([...route], style)] as const;
}

export function fitRoute(map: L.Map, route: Route, options?: L.FitBoundsOptions, margin = 0.08): void {
  if (route.length < 2) return;
  map.fitBounds(L.latLngBounds([...route]).pad(margin), { animate: false, ...options });
}

export function discIcon(className: string, color: string, size: number, text = '•'): L.DivIcon {
  const look = `height:100%;border:2px solid #fff;border-radius:50%;background:${color};color:#fff`;
  const html = `<div style="${CENTERED};place-content:center;${look};font-size:10px;font-weight:800;line-height:1">${escapeMarkup(text)}</div>`;
  return L.divIcon({ className, html, iconSize: [size, size] });
}

export function pinIcon(className: string, color: string, size = 34): L.DivIcon {
  const drop = `height:${size}px;border:2px solid #fff;border-radius:50% 50% 0;rotate:45deg;background:${color}`;
  const html = `<div style="${CENTERED};${drop}"><i style="padding:${size / 7}px;border-radius:50%;background:#fff"></i></div>`;
  return L.divIcon({ className, html, iconSize: [size, size + 10], iconAnchor: [size / 2, size + 8] });
}

/** Stacks labels above a location. `pills` are HTML strings. */
export function labelMarker(
  point: RoutePoint,
  pills: readonly string[],
  { lift = 44, maxWidth = 260, zIndexOffset = 2900 } = {},
) {
  const pill = `max-width:${maxWidth}px;padding:2px 8px;border-radius:10px;background:#14181ed9;color:#fff;font-size:10px;font-weight:700;white-space:nowrap;overflow:hidden;text-overflow:ellipsis`;
  const stack = `position:absolute;bottom:${lift}px;translate:-50%;display:grid;gap:2px;justify-items:center`;
  const html = `<div style="${stack}">${pills.map((markup) => `<div style="${pill}">${markup}</div>`).join('')}</div>`;
  const icon = L.divIcon({ className: 'map-label', html, iconSize: [0, 0] });
  return L.marker(point, { icon, zIndexOffset, interactive: false, keyboard: false });
}
