export const DEFAULT_MAP_VIEW = { center: { lat: -22.9068, lng: -43.1729 }, zoom: 13 };
export const MAX_MAP_ZOOM = 19;

export const mapOverlayStyle = {
  position: 'absolute',
  boxSizing: 'border-box',
  bgcolor: 'custom.menuBackground',
  borderRadius: 2,
  boxShadow: 4,
} as const;
