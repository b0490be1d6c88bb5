/**
 * Draws an SVG box holding the initials, with two arcs above it, and returns it as a data URL.
 */
export function readerIcon(initials: string, color: string): string {
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 64 64" fill="none" stroke="${color}" stroke-width="3" stroke-linecap="round">
<path d="M20 16a17 17 0 0 1 24 0M26 22a8.5 8.5 0 0 1 12 0"/>
<rect x="6" y="28" width="52" height="28" rx="5" fill="#252427"/>
<text x="32" y="48" fill="#fff" stroke="none" font-family="sans-serif" font-size="17" font-weight="700" text-anchor="middle">${initials}</text>
</svg>`;
  // Unencoded, the "#" of a colour would begin a URL fragment.
  return `data:image/svg+xml,${encodeURIComponent(picture)}`;
}
