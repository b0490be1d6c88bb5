type HoverZone = 'drawer' | 'sidebar';

const CLOSE_DELAY = 100;

const zonesWithPointer = new Set<HoverZone>();
let closeHandler: (() => void) | undefined;
let pendingClose: ReturnType<typeof setTimeout> | undefined;

/** Called when the pointer or the focus returns to the rail or the drawer. */
export function keepDrawer(): void {
  clearTimeout(pendingClose);
  pendingClose = undefined;
}

/**
 * Called when the focus leaves the rail or the drawer. The drawer stays open while the pointer is over either of them.
 */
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

/** Called when the pointer leaves the rail or the drawer. The drawer closes shortly after the pointer has left both. */
export function leaveHoverZone(zone: HoverZone): void {
  zonesWithPointer.delete(zone);
  closeDrawerSoon();
}

/**
 * Called when a dialog of the drawer closes and the pointer is beside the drawer. The browser reports no mouseleave
 * event then.
 */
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
