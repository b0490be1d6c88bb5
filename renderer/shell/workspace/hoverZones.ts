type HoverZone = 'drawer' | 'sidebar';

const CLOSE_DELAY = 100;

const zonesWithPointer = new Set<HoverZone>();
let closeHandler: (() => void) | undefined;
let pendingClose: ReturnType<typeof setTimeout> | undefined;

function cancelPendingClose(): void {
  clearTimeout(pendingClose);
  pendingClose = undefined;
}

export function enterHoverZone(zone: HoverZone): void {
  zonesWithPointer.add(zone);
  cancelPendingClose();
}

/** When the pointer has left rail and drawer for a moment, the drawer closes. */
export function leaveHoverZone(zone: HoverZone): void {
  zonesWithPointer.delete(zone);
  if (zonesWithPointer.size > 0) return;

  cancelPendingClose();
  if (!closeHandler) return;
  pendingClose = setTimeout(() => {
    pendingClose = undefined;
    if (zonesWithPointer.size === 0) closeHandler?.();
  }, CLOSE_DELAY);
}

export function setHoverCloseHandler(handler?: () => void): void {
  closeHandler = handler;
  if (!handler) cancelPendingClose();
}

export function clearHoverZones(): void {
  zonesWithPointer.clear();
  cancelPendingClose();
}
