type HoverZone = 'drawer' | 'sidebar';

const CLOSE_DELAY = 100;

const zonesWithPointer = new Set<HoverZone>();
let closeHandler: (() => void) | undefined;
let pendingClose: ReturnType<typeof setTimeout> | undefined;

/** The pointer or the keyboard has come back to rail or drawer. */
export function keepDrawer(): void {
  clearTimeout(pendingClose);
  pendingClose = undefined;
}

/** The keyboard has left rail or drawer: in a moment the drawer closes, unless the pointer holds it. */
export function closeDrawerSoon(): void {
  if (zonesWithPointer.size > 0) return;

  keepDrawer();
  if (!closeHandler) return;
  pendingClose = setTimeout(() => {
    pendingClose = undefined;
    if (zonesWithPointer.size === 0) closeHandler?.();
  }, CLOSE_DELAY);
}

export function enterHoverZone(zone: HoverZone): void {
  zonesWithPointer.add(zone);
  keepDrawer();
}

/** When the pointer has left rail and drawer for a moment, the drawer closes. */
export function leaveHoverZone(zone: HoverZone): void {
  zonesWithPointer.delete(zone);
  closeDrawerSoon();
}

/** The pointer is beside the drawer without having left it: a dialog of the drawer has closed. */
export function releaseDrawer(): void {
  if (zonesWithPointer.has('drawer')) leaveHoverZone('drawer');
}

export function setHoverCloseHandler(handler?: () => void): void {
  closeHandler = handler;
  if (!handler) keepDrawer();
}

export function clearHoverZones(): void {
  zonesWithPointer.clear();
  keepDrawer();
}
