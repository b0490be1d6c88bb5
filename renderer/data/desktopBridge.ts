import type { DesktopBridge } from '../../main/bridge/DesktopBridge';

/** Undefined in a web browser. */
export const desktopBridge = (globalThis as { desktopBridge?: DesktopBridge }).desktopBridge;
